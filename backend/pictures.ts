/*
 * Answers picture requests with SVG drawn on the spot, without reading image files. The name at
 * the end of the path picks an icon and a colour from a fixed table, and `draw` puts them
 * together. For an unknown name the result is false and nothing is written.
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
  Soup,
  Sprout,
  Users,
  Wallet,
  type LucideIcon,
} from 'lucide-react'
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'

/** Every picture of the sample restaurants: an icon on a colour. */
const pictures: Record<string, [icon: LucideIcon, colour: string]> = {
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

  cash: [Banknote, '#3c8a56'],
  card: [CreditCard, '#3f66a6'],
  wallet: [Wallet, '#6a55a3'],
  qr: [QrCode, '#3d4a5c'],
  bank: [Landmark, '#56718a'],
  delivery: [Bike, '#c2497a'],

  pandan: [Leaf, '#2f7d4f'],
  kemangi: [Sprout, '#6b8e23'],
}

/** Answers below `/images/` by the file's name alone: a thumbnail lies in a folder of its dish's own. */
export function sendPicture({ url = '', method }: IncomingMessage, response: ServerResponse): boolean {
  // `/images/dish7/rice.png?v=2` gives `rice`. A `.png` address gets SVG too, which works because
  // the content type says so.
  const name = url.match(/^\/images\/.*?([a-z]+)\.(?:svg|png)(?:\?|$)/)?.[1]
  // The own-key check matters because `constructor` fits the pattern and is inherited by the
  // table.
  if (method !== 'GET' || !name || !Object.hasOwn(pictures, name)) return false
  // Browsers may keep a picture for a day, so a changed icon or colour can show that much later.
  response.writeHead(200, { 'content-type': 'image/svg+xml', 'cache-control': 'public, max-age=86400' })
  response.end(draw(...pictures[name]))
  return true
}

function draw(icon: LucideIcon, colour: string): string {
  // The icon is an `<svg>` nested in the outer one, where `x` and `y` place it: 26 + 44 + 26 = 96
  // centres it on the circle.
  const drawing = renderToStaticMarkup(createElement(icon, { x: 26, y: 26, size: 44, color: '#fff', strokeWidth: 1.5 }))
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96" width="192" height="192">
    <rect width="96" height="96" fill="${colour}"/><circle cx="48" cy="48" r="34" fill="#fff" opacity=".16"/>${drawing}
  </svg>`
}
