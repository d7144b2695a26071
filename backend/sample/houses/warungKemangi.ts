/*
 * Describes a restaurant in Jakarta as plain data, in the same shape as the Malaysian one but with
 * a menu, staff and discounts of its own. Amounts are in rupiah, hence a float of 500,000 and a
 * rounding step of 100 where the other house has 200 and 0.05. The country code does more than
 * label the record: sample orders choose their payment channels and the language of a birthday
 * note by it. Discounts refer to dishes by the codes of the menu imported here, so a code renamed
 * there must be renamed here too.
 */
import { onWeekdays } from '../discounts'
import type { House } from '../house'
import { warungKemangi as menu } from '../menus/warungKemangi'

/**
 * How far a dish code reaches depends on applicable_type. SERBA BAKARAN has type 1, so B01 stands
 * for its whole category, while SATE HEMAT has type 3 and covers just the three dishes listed. ES
 * KEDUA asks for one unit of any of P01 to P05 and applies to the sub-category of P01. New
 * discounts belong at the end, since coupon ids follow the order: BUKA PUASA BERSAMA, the
 * thirteenth, is 62019013. Tables count through the floors as well: Lantai 1 has eight, so index 8
 * is T1 and index 10 is T3.
 */
export const warungKemangi: House = {
  id: '6201',
  hq_id: '620',
  login: { email: 'ratna@warungkemangi.example', password: 'nasi-goreng' },
  menu,
  counters: { kitchen: 'Dapur', grill: 'Bakaran', bar: 'Minuman', desserts: 'Penutup' },
  floors: [
    { name: 'Lantai 1', tables: [['1', 2], ['2', 4], ['3', 4], ['4', 4], ['5', 6], ['6', 6], ['7', 8], ['8', 2]] },
    { name: 'Taman', tables: [['T1', 4], ['T2', 4], ['T3', 6], ['T4', 10], ['T5', 2], ['T6', 2]] },
    { name: 'Lantai 2', tables: [['A1', 4], ['A2', 4], ['A3', 6], ['A4', 8]] },
  ],
  staff: [
    { name: 'Ratna Wulandari', role: 'owner', pin: '2468', gender: 'female', since: 6 },
    { name: 'Bima Prasetyo', role: 'manager', pin: '1357', gender: 'male', since: 7 },
    { name: 'Dewi Anggraini', role: 'cashier', pin: '3690', gender: 'female', since: 7 },
    { name: 'Agus Santoso', role: 'waiter', pin: '1212', gender: 'male', since: 5 },
    { name: 'Putri Lestari', role: 'waiter', pin: '3434', gender: 'female' },
    { name: 'Pak Joko', role: 'kitchen', pin: '7878', gender: 'male', since: 8 },
  ],
  guests: [
    ['Rizky Hidayat', '81234567801'], ['Maya Sari', '81234567802'],
    ['Hendra Wijaya', '81234567803'], ['Intan Permata', '81234567804'],
  ],
  float: 500_000,
  discounts: [
    { code: 'HEMAT 25RB', discount_type: 'fixed', value: 25_000, min_amount: 200_000 },
    { code: 'MAKAN KARYAWAN 30%', discount_type: 'percentage', value: 30, max_amount: 50_000 },
    {
      code: 'MAKIN BANYAK MAKIN HEMAT', discount_type: 'percentage', value: 15,
      value_ranges: [300_000, 600_000], values: [5, 10], order_type: [0],
    },
    {
      code: 'SERBA BAKARAN 10%', discount_type: 'percentage', value: 10, max_amount: 40_000, applicable_type: 1,
      dishes: ['B01'],
    },
    { code: 'SATE HEMAT 5RB', discount_type: 'fixed', value: 5000, applicable_type: 3, dishes: ['B01', 'B02', 'B03'] },
    {
      code: 'NGOPI SORE', discount_type: 'percentage', value: 25, applicable_type: 3,
      dishes: ['D02', 'D03'], timing: onWeekdays(15, 18),
    },
    {
      code: 'BELI 2 GRATIS 1 TEH', discount_type: 'bxgy', applicable_type: 3,
      dishes: ['D01'], buy: [2, 'D01'], applicable_qty: 1,
    },
    {
      code: 'ES KEDUA SETENGAH HARGA', discount_type: 'bxgyoz', applicable_type: 2, dishes: ['P01'],
      buy: [1, 'P01', 'P02', 'P03', 'P04', 'P05'], applicable_qty: 1,
      applicable_dtype: 'percent', applicable_dvalue: 50,
    },
    { code: 'GRATIS ONGKIR 5 KM', discount_type: 'sxgdo', value: 15_000, free_del_limit: 5, order_type: [1] },
    { code: 'BUNGKUS 5%', discount_type: 'percentage', value: 5, order_type: [2] },
    {
      code: '50 TAMU PERTAMA', discount_type: 'fixed', value: 30_000, min_amount: 150_000,
      coupon_limit: { enabled: 1, total_coupons: 50, daily_coupons: 5 },
    },
    { code: 'HARI INI SAJA 20%', discount_type: 'percentage', value: 20, max_amount: 75_000, days: [0, 0] },
    { code: 'BUKA PUASA BERSAMA', discount_type: 'percentage', value: 10, days: [-60, -30] },
  ],
  record: {
    name: 'Warung Kemangi',
    nameid: 'warungkemangi',
    ruid: 'wkj',
    logo: 'kemangi.svg',
    print_logo: 'kemangi.svg',
    address: 'Jl. Kemangi Raya No. 27, Jakarta Selatan 12730',
    city: 'Jakarta',
    country: 'Indonesia',
    country_code: 'ID',
    dial_code: '+62',
    language: 'id-ID',
    curr_code: 'IDR',
    curr_sym: 'Rp',
    base_roundoff: 100,
    round_off_close: 0,
    roundup: false,
    fees: [
      {
        id: 'service_tax', class: 'service_tax', sub_name: 'Layanan', type: 'percentage',
        data: { percentage_amount: 5 }, applicable_on: ['order'], order_type: [0], status: 1,
      },
      {
        id: 'sst_tax', class: 'tax', sub_name: 'PB1', type: 'percentage',
        data: { percentage_amount: 10 }, applicable_on: ['order'], order_type: [0, 1, 2], status: 1,
      },
      {
        id: 'packaging_charge', class: 'packaging_charge', sub_name: 'Kemasan', type: 'fixed',
        data: { fixed_amount: 3000 }, applicable_on: ['order'], order_type: [1, 2], status: 1,
      },
    ],
    quick_notes: ['Tidak pedas', 'Kuah dipisah', 'Tanpa bawang', 'Tanpa kacang'].map((note, index) => ({
      id: String(index + 1), note, visible_to_user: 1,
    })),
    offline_platforms: [
      {
        id: 'grab', name: 'Grab', img: 'courier.png', order_type: 1, sync: 1, rest_id: '6-WKJ',
        pkg_applicable: 0, comm_typ: 'percentage', comm_amt: 0, status: 1,
      },
      {
        id: 'gofood', name: 'GoFood', img: 'rider.png', order_type: 1, sync: 0,
        pkg_applicable: 1, comm_typ: 'percentage', comm_amt: 20, status: 1,
      },
    ],
  },
}
