/*
 * Supplies one evening at a restaurant as sample records, along with two helpers that print them
 * and make the result readable. `print` sends the order, the bill and the printer mappings through
 * `generatePrintData`, and `textOf` turns a resulting record into lines that a test can compare.
 * The records refer to each other by id: dishes to menu entries, those to counters, and the bill
 * to the order, so changing one usually means changing others. Order, bill and restaurant are
 * deeply frozen, and variants have to be made as copies.
 */
import { freeze } from 'immer'
import { createPrinterMappingsHelper } from './kitchen/printerMappings'
import type { SlipRecord } from './oldRecord'
import { generatePrintData } from './printData'
import type { SlipRestaurant } from './printSettings'
import type { OrderRecord, SlipBill } from './slipInputs'

/** Seconds since the epoch, so many minutes after seven in the evening. */
export const minutes = (count: number) => Date.UTC(2024, 2, 5, 11, 0) / 1000 + count * 60

/**
 * An add-on with a printer of its own, which is none of the counters' printers below. Its quantity
 * must agree with "Satay x3" in the `addons_name` of the dish.
 */
const fromTheGrill = { name: 'Satay', qty: 3, printer: '10.0.0.9:9100' }

/**
 * An evening at table 7: two rounds, dishes for several counters, a combo, one dish declined and one voided.
 * Frozen, as the records of the database are.
 */
export const order: OrderRecord = freeze(
  {
    order_id: 'o1',
    order_no: 'kk0305',
    order_seq: '12',
    order_by: 'MM',
    platform: 'corvana',
    order_type: 0,
    table_id: 't7',
    table_no: '7',
    name: 'Aida',
    phone: '60123456789',
    pax: 4,
    created_at: minutes(0),
    analytics: { old_tables: [{ table_no: '3' }, { table_no: '5' }] },
    allergic_items: {
      is_allergy: 1,
      categories: [{ cat_name: 'Nuts', subcat: [{ subcat_name: 'Peanut' }] }],
    },
    special_notes: [
      { itr: 1, note: 'Birthday, bring the candles' },
      { itr: 2, note: ' ' },
    ],
    items: [
      {
        order_item_id: 'i1',
        item_id: 'nasi',
        item_name: 'Nasi Lemak Ayam Berempah',
        item_code: 'N1',
        item_quantity: 2,
        item_price: 14.5,
        item_status: 1,
        itr: 1,
        created_at: minutes(1),
        variation_name: 'Large,Sambal Apart',
        variant_printer: [{ name: 'Sambal Apart', kc_id_list: ['cold'] }],
        addons: [{ name: 'Egg', qty: 1 }, fromTheGrill],
        addons_name: 'Egg x1,Satay x3',
        special_note: 'less oil',
        item_discount: { amount: 2 },
      },
      {
        order_item_id: 'i2',
        item_id: 'tea',
        item_name: 'Teh Tarik',
        item_quantity: 2,
        item_price: 3.2,
        item_status: 1,
        itr: 1,
        created_at: minutes(1),
        new_variation_name: 'Iced',
        special_note: 'Alergi susu',
      },
      {
        order_item_id: 'i3',
        item_id: 'set',
        item_name: 'Family Set',
        item_quantity: 1,
        item_price: 48,
        item_status: 1,
        itr: 1,
        created_at: minutes(1),
        is_combo_item: 1,
        combo_items: [
          { item_name: 'Fried Rice', quantity: '2', kitchen_counter_id: 'hot' },
          { item_name: 'Rojak', quantity: '1', kitchen_counter_id: 'cold' },
        ],
      },
      {
        order_item_id: 'i4',
        item_id: 'new-dish',
        subcategory_id: 'specials',
        item_name: "Chef's Surprise",
        item_quantity: 1,
        item_price: 21,
        item_status: 5,
        itr: 1,
        created_at: minutes(2),
        decline_reason: { decline_item_code: 1, decline_reason: 'dish out of stock' },
      },
      {
        order_item_id: 'i5',
        item_id: 'nasi',
        item_name: 'Nasi Lemak Ayam Berempah',
        item_code: 'N1',
        item_quantity: 1,
        item_price: 14.5,
        item_status: 0,
        itr: 2,
        created_at: minutes(40),
        variation_name: 'Large',
      },
      {
        order_item_id: 'i6',
        item_id: 'unknown',
        item_name: 'Crème Brûlée',
        item_quantity: 1,
        item_price: 12,
        item_status: 0,
        itr: 2,
        created_at: minutes(40),
      },
    ],
    void_items: [
      {
        order_item_id: 'i1',
        item_id: 'nasi',
        item_name: 'Nasi Lemak Ayam Berempah',
        item_quantity: 2,
        item_price: 14.5,
        item_status: 1,
        itr: 1,
        variation_name: 'Large,Sambal Apart',
        variant_printer: [{ name: 'Sambal Apart', kc_id_list: ['cold'] }],
        addons: [{ name: 'Egg', qty: 1 }],
        addons_name: 'Egg x1',
        decline_reason: { decline_item_code: 5, decline_reason: 'Dish Out Of Stock' },
      },
    ],
  },
  true,
)

/**
 * The figures follow from the order. Its dishes without the declined one come to 29 + 6.40 + 48 +
 * 14.50 + 12 = 109.90. Less the coupon of 10 that leaves 99.90, on which 10% service is 9.99; 0.01
 * of rounding then brings 109.89 to 109.90. Nothing is paid, so the balance equals the total.
 */
export const bill: SlipBill = freeze(
  {
    order_id: 'o1',
    fees: [
      { id: 'item_total', fee_name: 'Item Total', fee: 109.9 },
      { id: 'discount', fee_name: 'Coupon Discount', fee: -10 },
      { id: 'service_tax', fee_name: 'Service Charge 10%', fee: 9.99 },
      { id: 'round_off', fee_name: 'Round Off', fee: 0.01 },
    ],
    bill_total: 109.9,
    paid: 0,
    balance: 109.9,
    payments: [],
  },
  true,
)

const counter = (id: string, counter_name: string, port: number, more = {}) => {
  return { kitchen_counter_id: id, counter_name, printer_name: `10.0.0.${port}:9100`, status: 1, ...more }
}

/**
 * Order matters: the mappings below take the first as the hot kitchen, and tests unpack the three
 * by position.
 */
export const counters = [
  counter('hot', 'Hot Kitchen', 2),
  counter('cold', 'Cold Kitchen', 3),
  counter('bar', 'Bar', 4, { is_sticker_printer: 1 }),
]

/**
 * Three ways to find a counter are covered. "nasi", "tea" and "set" have their own, "new-dish" is
 * known by its sub-category "specials" alone, and "unknown" appears nowhere, so it has no counter
 * to go to.
 */
export const mappings = createPrinterMappingsHelper(
  counters,
  [
    { id: 'nasi', kitchen_counter_id: 'hot' },
    { id: 'tea', kitchen_counter_id: 'bar' },
    { id: 'set', kitchen_counter_id: 'hot' },
  ],
  [{ id: 'specials', kitchen_counters: [counters[0]] }],
)

/**
 * It has no settings, so slips printed for it show what happens by default. The time zone is eight
 * hours ahead of UTC, which makes `minutes(0)` seven in the evening there.
 */
export const restaurant: SlipRestaurant = freeze(
  {
    id: 'rest-0001',
    name: 'Kedai Kopi Corvana',
    address: 'No 5, Jalan Ampang, 50450 Kuala Lumpur',
    country: 'Malaysia',
    curr_sym: 'RM',
    time_zone: 'Asia/Kuala_Lumpur',
    printer: '10.0.0.1:9100',
  },
  true,
)

type Settings = NonNullable<SlipRestaurant['settings']>

/** The restaurant with some settings of its own. */
export function restaurantWith(print: Settings['print'], others: Settings = {}): SlipRestaurant {
  // `print` comes last and wins over a `print` within `others`. The copy itself isn't frozen, but
  // the fields it shares with the fixture still are.
  return { ...restaurant, settings: { ...others, print } }
}

/**
 * What a test may vary about a print; whatever it leaves out is either taken from the fixtures or
 * passed on as undefined.
 */
interface Request {
  order?: OrderRecord | readonly OrderRecord[]
  bills?: readonly SlipBill[]
  batch?: number
  dishes?: string[]
  counterId?: string
  quantity?: number
  orderItemId?: string
  guestId?: string
  staff?: { user_name?: string } | null
}

/** What comes out of the printers. */
export function print(restaurant: SlipRestaurant, printType: number, request: Request = {}): SlipRecord[] {
  // These defaults apply to undefined only. A test can therefore pass null as `staff` to print
  // with nobody signed in, or an empty list as `bills` to print without a bill.
  const { batch, bills = [bill], counterId, quantity, orderItemId, guestId, staff = { user_name: 'Siti' } } = request
  // The arguments go by position, so they must keep the order of the parameters of
  // `generatePrintData`. Flattening lets a request name a single order or several.
  return generatePrintData(
    [request.order ?? order].flat(),
    restaurant,
    printType,
    batch,
    mappings.kitchenCounterMap,
    mappings.itemPrinterMap,
    mappings.subcategoryPrinterMap,
    bills,
    counterId,
    quantity,
    orderItemId,
    'Head office',
    'https://images/',
    guestId,
    staff,
    'till-2',
    'https://guests',
    request.dishes,
  )
}

/** A slip line by line: cells parted by "|", struck ones with "~", size, type and alignment where they aren't plain. */
export function textOf(record: SlipRecord): string {
  // Records without lines of data have no layout to show, so they are given whole, as JSON.
  if (!('data' in record)) return JSON.stringify(record)
  const lines = record.data!.map(({ key, value = '', fs, ft, fa }) => {
    // A rule whose value is one blank is an empty line on paper; any other is drawn.
    if (key === '_line_') return value === ' ' ? '' : '---'
    const text =
      typeof value === 'string' ? value : value.map(({ name, strike }) => name + (strike ? '~' : '')).join('|')
    // Small, normal and left-aligned is the plain style and goes unmentioned. A large, bold,
    // centred heading ends in "<lbc>".
    const style = `${fs}${ft}${fa}`
    // Empty parts are dropped, so a line without text or special style is just its key, with no
    // blanks trailing.
    return [key, text, style === 'snl' ? '' : `<${style}>`].filter(Boolean).join(' ')
  })
  // A schedule headline has its title and time on two lines; joining them keeps it to one line
  // here.
  const headline = record.headline ? [`== ${record.headline.replace('\n', ' ')} ==`] : []
  return [`to ${record.ptr_name}`, ...headline, ...lines].join('\n')
}
