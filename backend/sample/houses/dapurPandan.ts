/*
 * Describes a restaurant in Kuala Lumpur as plain data: its floors, staff, guests, discounts, fees
 * and delivery platforms. Dish codes in the discounts are looked up in the menu imported here, and
 * one that the menu lacks stops the setup with an error. The pandanExpress branch spreads this
 * object and replaces only part of it. A change to the menu, counters, guests, discounts or float
 * therefore reaches the branch too, as does one to the fees or platforms within the record.
 */
import { onWeekdays } from '../discounts'
import type { House } from '../house'
import { dapurPandan as menu } from '../menus/dapurPandan'

/**
 * Positions matter here. The first of the staff gets the login account, and the first three guests
 * are behind the open orders. Tables are counted through the floors: index 10 is V1, as the ground
 * floor has ten, and a party of four is put at its four seats. The id must be numeric, because it
 * seeds the day's chance. It also begins the coupon ids: RAYA OPEN HOUSE, twelfth in the list, is
 * 12019012, and its days [-60, -30] end it a month before the setup. Sample orders look for a
 * fixed discount and for a percentage one that covers order type 0.
 */
export const dapurPandan: House = {
  id: '1201',
  hq_id: '120',
  login: { email: 'aisyah@dapurpandan.example', password: 'nasi-lemak' },
  menu,
  counters: { kitchen: 'Dapur', grill: 'Bakar & Roti', bar: 'Minuman', desserts: 'Pencuci Mulut' },
  floors: [
    {
      name: 'Ground Floor',
      tables: [['1', 2], ['2', 2], ['3', 4], ['4', 4], ['5', 4], ['6', 6], ['7', 6], ['8', 8], ['9', 2], ['10', 4]],
    },
    { name: 'Verandah', tables: [['V1', 4], ['V2', 4], ['V3', 6], ['V4', 2], ['V5', 2], ['V6', 10]] },
  ],
  staff: [
    { name: 'Aisyah Rahim', role: 'owner', pin: '2468', gender: 'female', since: 6 },
    { name: 'Tan Wei Ming', role: 'manager', pin: '1357', gender: 'male', since: 7.5 },
    { name: 'Priya Nair', role: 'cashier', pin: '3690', gender: 'female', since: 7 },
    { name: 'Hafiz Osman', role: 'waiter', pin: '1212', gender: 'male', since: 6.5 },
    { name: 'Siti Zulaikha', role: 'waiter', pin: '3434', gender: 'female', since: 4 },
    { name: 'Jason Lim', role: 'waiter', pin: '5656', gender: 'male' },
    { name: 'Mak Cik Ros', role: 'kitchen', pin: '7878', gender: 'female', since: 8 },
  ],
  guests: [
    ['Farah Idris', '123456701'], ['Lee Kah Hoe', '123456702'], ['Kavitha Raj', '123456703'],
    ['Azlan Yusof', '123456704'], ['Michelle Wong', '123456705'], ['Daniel Ong', '123456706'],
  ],
  float: 200,
  closesAnyTime: true,
  discounts: [
    { code: 'RM10 OFF', discount_type: 'fixed', value: 10, min_amount: 80 },
    { code: 'STAFF MEAL 30%', discount_type: 'percentage', value: 30, max_amount: 25 },
    {
      code: 'EAT MORE SAVE MORE', discount_type: 'percentage', value: 15,
      value_ranges: [100, 200], values: [5, 10], order_type: [0],
    },
    {
      code: 'TEA TIME', discount_type: 'percentage', value: 25, applicable_type: 2,
      dishes: ['D01', 'D07'], timing: onWeekdays(15, 18),
    },
    { code: 'SATAY RM3 OFF', discount_type: 'fixed', value: 3, applicable_type: 3, dishes: ['B01', 'B02', 'B03'] },
    {
      code: 'BUY 2 FREE 1 TEH TARIK', discount_type: 'bxgy', applicable_type: 3,
      dishes: ['D01'], buy: [2, 'D01'], applicable_qty: 1,
    },
    {
      code: '2ND DESSERT HALF PRICE', discount_type: 'bxgyoz', applicable_type: 2, dishes: ['P01'],
      buy: [1, 'P01', 'P02', 'P03', 'P04', 'P05', 'P06'], applicable_qty: 1,
      applicable_dtype: 'percent', applicable_dvalue: 50,
    },
    { code: 'FREE DELIVERY 5KM', discount_type: 'sxgdo', value: 8, free_del_limit: 5, order_type: [1] },
    { code: 'TAPAU 5%', discount_type: 'percentage', value: 5, order_type: [2] },
    {
      code: 'FIRST 100 GUESTS', discount_type: 'fixed', value: 15, min_amount: 60,
      coupon_limit: { enabled: 1, total_coupons: 100, daily_coupons: 10 },
    },
    { code: 'TODAY ONLY 20%', discount_type: 'percentage', value: 20, max_amount: 40, days: [0, 0] },
    { code: 'RAYA OPEN HOUSE', discount_type: 'percentage', value: 10, days: [-60, -30] },
  ],
  record: {
    name: 'Dapur Pandan',
    nameid: 'dapurpandan',
    ruid: 'dpk',
    logo: 'pandan.svg',
    print_logo: 'pandan.svg',
    address: '12 Lorong Pandan Wangi, 50480 Kuala Lumpur',
    city: 'Kuala Lumpur',
    country: 'Malaysia',
    country_code: 'MY',
    dial_code: '+60',
    language: 'en-US',
    curr_code: 'MYR',
    curr_sym: 'RM',
    base_roundoff: 0.05,
    round_off_close: 0,
    roundup: false,
    fees: [
      {
        id: 'service_tax', class: 'service_tax', sub_name: 'Service Charge', type: 'percentage',
        data: { percentage_amount: 10 }, applicable_on: ['order'], order_type: [0], status: 1,
      },
      {
        id: 'sst_tax', class: 'tax', sub_name: 'SST', type: 'percentage',
        data: { percentage_amount: 6 }, applicable_on: ['order'], order_type: [0, 1, 2], status: 1,
      },
      {
        id: 'packaging_charge', class: 'packaging_charge', sub_name: 'Packaging', type: 'fixed',
        data: { fixed_amount: 1 }, applicable_on: ['order'], order_type: [1, 2], status: 1,
      },
    ],
    quick_notes: ['Tak nak pedas', 'Asing kuah', 'Kurang minyak', 'Tanpa bawang', 'Cepat sikit'].map(toNote),
    offline_platforms: [
      {
        id: 'foodpanda', name: 'Foodpanda', img: 'delivery.png', order_type: 1, sync: 1, rest_id: 'dpk7',
        pkg_applicable: 1, comm_typ: 'percentage', comm_amt: 0, status: 1,
      },
      {
        id: 'grab', name: 'Grab', img: 'courier.png', order_type: 1, sync: 1, rest_id: '1-CYDPK',
        pkg_applicable: 0, comm_typ: 'percentage', comm_amt: 0, status: 1,
      },
      {
        id: 'shopeefood', name: 'ShopeeFood', img: 'rider.png', order_type: 1, sync: 0,
        pkg_applicable: 1, comm_typ: 'percentage', comm_amt: 20, status: 1,
      },
    ],
  },
}

/**
 * Must stay a function declaration: the house above calls it while the module loads, when a const
 * down here would not be initialised yet. Ids count from 1, so 'Tak nak pedas' gets '1'.
 */
function toNote(note: string, index: number) {
  return { id: String(index + 1), note, visible_to_user: 1 }
}
