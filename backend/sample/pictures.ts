/*
 * Draws the sample's pictures as SVG text from icons and colours, and answers image requests with
 * them. All the drawing happens once, while the module loads: each table goes through `drawn` with
 * one background style, and the results are merged into `pictures` by name. A request then costs
 * only a lookup. Names must differ across the tables, as a later one replaces an earlier one in
 * the merge.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import {
  Banknote,
  Beef,
  Bike,
  Coffee,
  CookingPot,
  CreditCard,
  Croissant,
  CupSoda,
  Drumstick,
  Fish,
  Flame,
  IceCreamBowl,
  Landmark,
  Leaf,
  LeafyGreen,
  QrCode,
  Sandwich,
  ShoppingBag,
  Soup,
  Sprout,
  Users,
  Utensils,
  Wallet,
  type LucideIcon,
} from 'lucide-react'
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'

type Pictures = Record<string, [icon: LucideIcon, colour: string]>

/** They stand in for photos, which tiles of any shape cut to size. */
const dishes: Pictures = {
  rice: [CookingPot, '#c98a2b'],
  noodles: [Soup, '#b9552f'],
  chicken: [Drumstick, '#b06a2c'],
  meat: [Beef, '#9c4238'],
  fish: [Fish, '#2f7f93'],
  vegetables: [LeafyGreen, '#4f8a3c'],
  satay: [Flame, '#c4512b'],
  bread: [Croissant, '#b98532'],
  snacks: [Sandwich, '#a9762f'],
  sets: [Users, '#5b6f9c'],
  coffee: [Coffee, '#7a5238'],
  drinks: [CupSoda, '#3f8f86'],
  desserts: [IceCreamBowl, '#b2567c'],
}

const orderTypes: Pictures = {
  dining_room: [Utensils, '#2f7d4f'],
  lunch: [ShoppingBag, '#b06a2c'],
  delivery: [Bike, '#c2497a'],
  courier: [Bike, '#1a9a4a'],
  rider: [Bike, '#3f66a6'],
}

const signs: Pictures = {
  cash: [Banknote, '#3c8a56'],
  card: [CreditCard, '#3f66a6'],
  wallet: [Wallet, '#6a55a3'],
  qr: [QrCode, '#3d4a5c'],
  bank: [Landmark, '#56718a'],
  settlement: [Bike, '#c2497a'],

  pandan: [Leaf, '#2f7d4f'],
  kemangi: [Sprout, '#6b8e23'],
}

/** Every picture of the sample restaurants by its name. */
const pictures: Record<string, string> = {
  ...drawn(dishes, onTint),
  ...drawn(orderTypes, onDisc),
  ...drawn(signs, onColour),
  table_qr: onDisc(QrCode, '#9c5c00'),
  qr_stands: poster('A free QR stand for every table'),
  stand_qr: poster('Stand QR gratis untuk tiap meja'),
}

/** Answers below `/images/` by the file's name alone: a thumbnail lies in a folder of its dish's own. */
export function sendPicture({ url = '', method }: IncomingMessage, response: ServerResponse): boolean {
  const [path] = url.split('?')
  // The name is the last run of small letters and underscores before the ending, so
  // `/images/7/rice.png` and `/images/7-rice.svg` both give `rice`. Other paths leave `name` false
  // or undefined.
  const name = path.startsWith('/images/') && path.match(/[^a-z_]([a-z_]+)\.(?:svg|png)$/)?.[1]
  // `Object.hasOwn` keeps out names that each object inherits: `constructor` fits the pattern too,
  // but is no picture. Returning false leaves the response untouched, so the caller can still
  // answer it.
  if (method !== 'GET' || !name || !Object.hasOwn(pictures, name)) return false
  // The content is SVG even if the path ends in `.png`; browsers go by this header and not by the
  // ending. They may keep the picture for 86400 seconds, one day.
  response.writeHead(200, { 'content-type': 'image/svg+xml', 'cache-control': 'public, max-age=86400' })
  response.end(pictures[name])
  return true
}

/**
 * This and the drawing functions below must stay function declarations: `pictures` calls them
 * while the module loads, before their lines are reached, and a `const` would not be set yet.
 */
function drawn(table: Pictures, draw: (icon: LucideIcon, colour: string) => string): Record<string, string> {
  return Object.fromEntries(Object.entries(table).map(([name, [icon, colour]]) => [name, draw(icon, colour)]))
}

/**
 * The white below the tint makes the picture opaque, so the colour looks the same on any page
 * background.
 */
function onTint(icon: LucideIcon, colour: string): string {
  return svg(
    256,
    `<rect width="256" height="96" fill="#fff"/>
    <rect width="256" height="96" fill="${colour}" opacity=".12"/>${outline(icon, colour, 128, 52)}`,
  )
}

function onDisc(icon: LucideIcon, colour: string): string {
  return svg(96, `<circle cx="48" cy="48" r="48" fill="${colour}" opacity=".12"/>${outline(icon, colour, 48, 50)}`)
}

function onColour(icon: LucideIcon, colour: string): string {
  return svg(
    96,
    `<rect width="96" height="96" fill="${colour}"/>
    <circle cx="48" cy="48" r="34" fill="#fff" opacity=".16"/>${outline(icon, '#fff', 48, 44)}`,
  )
}

/**
 * The icon's middle moves up from 48 to 34, so at size 40 it ends at 54 and leaves room for the
 * text at 68. The slogan goes into the markup unescaped and so must not contain `<` or `&`.
 */
function poster(slogan: string): string {
  return svg(
    100,
    `<rect width="100" height="96" fill="#23407a"/>
    <g transform="translate(0 -14)">${outline(QrCode, '#fff', 50, 40)}</g>
    <text x="50" y="68" fill="#fff" font-family="sans-serif" font-size="5.2" text-anchor="middle">${slogan}</text>`,
  )
}

/**
 * Centres the icon on `middle` across and on 48 down, half of the fixed height: 128 and size 52
 * give x 102 and y 22. The icon is an SVG element of its own, nested in the picture and placed by
 * x and y.
 */
function outline(icon: LucideIcon, color: string, middle: number, size: number): string {
  const place = { x: middle - size / 2, y: 48 - size / 2 }
  return renderToStaticMarkup(createElement(icon, { ...place, size, color, strokeWidth: 1.5 }))
}

/**
 * Drawings are 96 units high and shown at twice their units: a width of 256 becomes 512 by 192
 * pixels.
 */
function svg(width: number, content: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} 96" width="${width * 2}" height="192">
    ${content}
  </svg>`
}
