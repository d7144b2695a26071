/*
 * Runs whole prints and checks the slips that come out. Each test calls `print` with a
 * restaurant's settings, a numeric print type and a request, then compares complete texts, titles
 * or old-format objects. The first tests spell out full slips, the table in the middle lists which
 * slips each type brings, and the last groups cover the old format and awkward orders. All build
 * on the shared `order`, which they spread into copies instead of changing it, since later tests
 * rely on its dishes, times and totals.
 */
import { describe, expect, test } from 'vitest'
import { bill, minutes, order, print, restaurantWith, textOf } from './fixtures'
import type { SlipRecord } from './oldRecord'

/** A whole slip, as `textOf` writes it. */
const slip = ([text]: TemplateStringsArray) =>
  text
    .trim()
    .split('\n')
    .map((line) => line.trim())
    .join('\n')

/**
 * Switches on every group of slips. The numbers are sums of bits: in the table below an
 * `on_table_change` of 1 brings the bill and 2 the transfer slips, and 7 contains both.
 */
const everything = {
  master_docket: 1,
  on_accept_new_order: 7,
  on_accept_new_itr: 7,
  on_void_accepted: 15,
  on_decline: 15,
  on_table_change: 7,
}

test('a new batch prints labels, dockets, the master list and the bill', () => {
  // Only the first footer text reaches the bill, broken in two at its newline; the second must not
  // show up.
  const print_ = {
    ...everything,
    sname: 1,
    uname: 1,
    footer: ['Thank you!\nVisit again', 'unread'],
    counter_footer: ['Double-check'],
  }
  const slips = print(restaurantWith(print_, { menu: { pax: 1, item_code: 24 } }), 4, { batch: 1 }).map(textOf)
  expect(slips).toHaveLength(7)
  // The seven slips are two labels, three dockets, the master list and the bill. The gaps skip the
  // first label and the grill's docket.
  const [, secondLabel, hotKitchen, , coldKitchen, masterList, guestBill] = slips

  // Two of this drink are ordered and each gets its own label, so the second says 2/2.
  expect(secondLabel).toBe(slip`
    to 10.0.0.4:9100
    2/2|12 <sbl>
    2024-03-05 07:01 PM|BAR
    TEH TARIK
    ICED
    ALERGI SUSU
    BIRTHDAY, BRING THE CANDLES
    ALLERGIES: NUTS-(PEANUT)
  `)
  // A mark such as <mbc> gives a row's size, type and alignment; small, normal, left-aligned rows
  // carry none. The empty row at the top comes from `header_space: 1` in the default field table.
  // The 3 items are two nasi lemak and one set.
  expect(hotKitchen).toBe(slip`
    to 10.0.0.2:9100

    HOT KITCHEN <mbc>
    ---
    DINE-IN <mbc>
    ---
    ORDER NO: #12 <mbc>
    ---
    INVOICE NO: #KK0305 <mnl>
    BILL DATE: 2024-03-05 07:01 PM <mnl>
    TABLE NO: 7 <mbl>
    NUMBER OF ITEMS: 3 <mnl>
    ---
    ITEM NAME|QTY <mbl>
    ---
    (N1) NASI LEMAK AYAM BEREMPAH|2 <mbl>
    ADDON: 1X EGG| <mnl>
    VARIANT: LARGE| <mnl>
    NOTE: LESS OIL| <mnl>

    FAMILY SET|1 <mbl>
    (2) FRIED RICE| <mbl>

    ---
    NOTES <mnc>
    ---
    BIRTHDAY, BRING THE CANDLES <mnl>
    DOUBLE-CHECK <mnl>
    ---
    ALLERGIES <mnc>
    ---
    NUTS-(PEANUT) <mnl>
    ---
  `)
  // Parts of a dish can belong to another counter. The sambal is an option of the nasi lemak on
  // the master list, but here it stands as a dish of its own, and its note names the dish it goes
  // with.
  expect(coldKitchen).toContain(slip`
    SAMBAL APART|2 <mbl>
    NOTE: (N1) NASI LEMAK AYAM BEREMPAH: LESS OIL| <mnl>

    ROJAK|1 <mbl>
  `)
  // Counts this batch alone, 2 + 2 + 1 = 5 items, and shows options and set parts together that
  // the dockets divide among counters.
  expect(masterList).toBe(slip`
    to 10.0.0.1:9100
    MASTER ORDER LIST <sbc>
    ---
    DINE-IN <sbc>
    ---
    ORDER NO: #12 <sbc>
    ---
    INVOICE NO: #KK0305
    NUMBER OF ITEMS: 5
    DATE: 2024-03-05
    TIME: 07:40 PM
    PAX: 4
    STAFF NAME: SITI
    CUSTOMER NAME: AIDA
    TABLE NO: 7
    ---
    ITEM NAME|QTY
    ---
    (N1) NASI LEMAK AYAM BEREMPAH|2
    ADDON: EGG X1,SATAY X3|
    VARIANT: LARGE,SAMBAL APART|
    NOTE: LESS OIL|
    TEH TARIK|2
    NOTE: ALERGI SUSU|
    FAMILY SET|1
    (2) FRIED RICE, (1) ROJAK|
    ---
    ALLERGIES <sbc>
    ---
    NUTS-(PEANUT) <sbc>
  `)
  // The bill covers both batches, so it counts 7 items. Its amounts add up to 109.90; less the
  // coupon of 10.00 that leaves 99.90, of which 10% is 9.99, and 0.01 of rounding brings the total
  // back to 109.90.
  expect(guestBill).toBe(slip`
    to 10.0.0.1:9100
    KEDAI KOPI CORVANA <sbc>
    NO 5, JALAN AMPANG <sbc>
    50450 KUALA LUMPUR <sbc>
    ---
    * UNPAID * <sbc>
    ---
    ORDER NO: #12 <mbc>
    ---
    INVOICE NO: #KK0305
    NUMBER OF ITEMS: 7
    DATE: 2024-03-05
    TIME: 07:40 PM
    TABLE NO: 7
    STAFF NAME: SITI
    ---
    DINE-IN <sbc>
    ---
    CUSTOMER NAME: AIDA
    CUSTOMER PHONE: 60123456789
    ---
    QTY|ITEM NAME|AMOUNT
    ---
    2|(N1) NASI LEMAK AYAM BEREMPAH|29.00
    |VARIANT: LARGE,SAMBAL APART|
    |ADDON: 1X EGG, 3X SATAY|
    |ITEM DISCOUNT: RM 2.00|
    2|TEH TARIK|6.40
    |VARIANT: ICED|
    1|FAMILY SET|48.00
    |(2) FRIED RICE, (1) ROJAK|
    1|(N1) NASI LEMAK AYAM BEREMPAH|14.50
    |VARIANT: LARGE|
    1|CRèME BRûLéE|12.00
    ---
    SUB-TOTAL: |RM 109.90
    COUPON DISCOUNT: |RM -10.00
    SERVICE CHARGE 10%: |RM 9.99
    ROUND OFF: |RM 0.01
    ---
    TOTAL: |RM 109.90
    ---
    AMOUNT TO BE PAID: |RM 109.90
    ---
    Thank you! <snc>
    Visit again <snc>
    ---
    POWERED BY - CORVANA <sbc>
  `)
})

test('a void strikes what is off now at every counter and on the master slip, in Indonesian too', () => {
  const house = restaurantWith({ ...everything, print_bahasa: 1 })
  // `quantity: 1` takes off one of the two nasi lemak, so the slips below must show 1 and not the
  // ordered 2.
  const [hotKitchen, coldKitchen, masterList, voidMaster] = print(house, 3, {
    orderItemId: 'i1',
    quantity: 1,
  }).map(textOf)
  // Dish and add-on are struck in both columns, and the count covers the voided dish alone.
  expect(hotKitchen).toBe(slip`
    to 10.0.0.2:9100
    == ITEM BATAL ==
    HOT KITCHEN <sbc>
    ---
    MAKAN-DI-TEMPAT <sbc>
    ---
    PESANAN NO: #12 <sbc>
    ---
    TAGIHAN NO: #KK0305
    JUMLAH ITEM BATAL: 1
    TANGGAL: 2024-03-05
    WAKTU: 07:01 PM
    MEJA NO: 7
    ---
    NAMA ITEM|QTY
    ---
    NASI LEMAK AYAM BEREMPAH~|1~
    ADD-ON: 1X EGG~|~
    VARIAN: LARGE~|~
    ---
    CATATAN <sbc>
    ---
    ALASAN: HIDANGAN HABIS
    ITEM INI DIBATALKAN DARI PESANAN INI
  `)
  // The counter that prepares only a part of the dish is told too; the note that names the dish is
  // not struck.
  expect(coldKitchen).toContain(slip`
    SAMBAL APART~|1~
    NOTE: NASI LEMAK AYAM BEREMPAH|
  `)
  // The master list still names dishes that the void does not touch.
  expect(masterList).toContain('CRèME BRûLéE|1')
  // Here the options stand in one row again, with the part that the cold kitchen got as a dish.
  expect(voidMaster).toBe(slip`
    to 10.0.0.1:9100
    == ITEM DIBATALKAN ==
    ---
    VOID <sbc>
    ---
    PESANAN NO: #12 <sbc>
    ---
    TAGIHAN NO: #KK0305
    MEJA NO: 7
    ---
    NAMA ITEM|QTY
    ---
    NASI LEMAK AYAM BEREMPAH~|1~
    ADD-ON: 1X EGG~|~
    VARIAN: LARGE,SAMBAL APART~|~
  `)
})

test('what guests want later says for when, above every docket and label that is made up before', () => {
  // The shared order starts at 07:00 PM on 5 March, so these are the same hour four days later and
  // 07:20 PM on the same evening.
  const [saturday, later] = [minutes(4 * 24 * 60), minutes(20)]
  // An empty `bills` keeps the guest's bill out of the print.
  const headlines = (time_epoch: number, batch: number) =>
    print(restaurantWith(everything), 4, { batch, order: { ...order, scheduled: 1, time_epoch }, bills: [] }).map(
      ({ headline }) => headline,
    )
  // A set with a single entry proves that every slip has the same headline.
  expect(new Set(headlines(saturday, 1))).toEqual(new Set(['SCHEDULED FOR\n07:00 PM, 2024-03-09']))
  expect(new Set(headlines(saturday, 2))).toEqual(new Set(['SCHEDULED FOR\n07:00 PM, 2024-03-09']))
  // The second batch carries the time 07:40 PM, which is after 07:20 PM, so nothing is left to
  // announce.
  expect(new Set(headlines(later, 2))).toEqual(new Set([undefined]))
})

describe('declined dishes', () => {
  // Makes one declined dish per reason, all in batch 2 and with names of their own, so that the
  // wording for several dishes is used.
  const declined = (...reasons: [code: number, text: string][]) => {
    const items = reasons.map(([decline_item_code, decline_reason], index) => ({
      ...order.items![3],
      itr: 2,
      item_name: `Dish ${index}`,
      decline_reason: { decline_item_code, decline_reason },
    }))
    return { ...order, items }
  }

  test('are named to their counters and the master printer', () => {
    // The first slip goes to the dish's counter and is skipped here; the second is the master
    // docket.
    const [, masterDocket] = print(restaurantWith(everything), 5, { batch: 1 }).map(textOf)
    expect(masterDocket).toBe(slip`
      to 10.0.0.1:9100
      == DECLINED ORDER ==
      ---
      MASTER DOCKET <sbc>
      ---
      ORDER NO: #12 <sbc>
      ---
      INVOICE NO: #KK0305
      TABLE NO: 7
      ---
      ITEM NAME|QTY
      ---
      CHEF'S SURPRISE~|1~
      ---
      NOTES <sbc>
      ---
      REASON: ITEM NOT AVAILABLE
      THIS ORDER HAS BEEN DECLINED
    `)
  })

  // Two dishes with code 1 give the plural, and code 1 beside code 4 gives "some items". When both
  // have code 4, the text of the last one is printed, so "Too late" does not appear.
  test.each([
    [declined([1, ''], [1, '']), 'REASON: ITEMS NOT AVAILABLE'],
    [declined([1, ''], [4, 'Kitchen closed']), 'REASON: SOME ITEMS NOT AVAILABLE'],
    [declined([4, 'Too late'], [4, 'Kitchen closed']), 'REASON: KITCHEN CLOSED'],
  ])('say why: %#', (laterBatch, reason) => {
    const masterDocket = textOf(print(restaurantWith(everything), 5, { order: laterBatch, batch: 2 }).at(-1)!)
    expect(masterDocket).toContain(`${reason}\nTHESE ITEMS HAVE BEEN DECLINED FROM THIS ORDER`)
  })
})

describe('which slips a print brings', () => {
  /** Each slip by its printer key and title. */
  const titles = (records: SlipRecord[]) =>
    records.map((record) => {
      // Only print records have `data`. The check narrows the type and stops the test if an
      // old-format slip turns up.
      if (!('data' in record)) throw new Error('old format')
      // Separators and empty lines share the key "_line_"; the first row with another key serves
      // as the title.
      const title = record.data!.find(({ key }) => key !== '_line_')?.value
      return `${record.ptr_id} ${Array.isArray(title) ? title[0].name : title}`
    })
  // The grill has neither a key nor a name in these titles, and its address stands for both.
  const [label, hot, grill, cold] = ['bar 1/2', 'hot HOT KITCHEN', '10.0.0.9:9100 10.0.0.9:9100', 'cold COLD KITCHEN']
  const batch1 = [label, 'bar 2/2', hot, grill, cold]
  // A dish that no counter prepares goes to the master printer under "UNMAPPED ITEMS".
  const batch2 = [hot, 'master UNMAPPED ITEMS']
  const [list, guestBill] = ['master MASTER ORDER LIST', 'master KEDAI KOPI CORVANA']
  // A transfer slip has no heading above its invoice number, so that row is its title. Each
  // printer gets one slip, the label printer none.
  const transfers = ['hot', '10.0.0.9:9100', 'cold', 'master'].map((key) => `${key} INVOICE NO: #KK0305`)

  // Each case holds the print type, the settings, the request and the titles expected. An empty
  // list means that nothing may print: type 0 without a counter, type 4 without a batch, or type 5
  // for a batch in which nothing was declined.
  test.each([
    [0, {}, { batch: 1, counterId: 'hot' }, [hot, grill, cold]],
    [0, {}, { batch: 2, counterId: 'default' }, ['master UNMAPPED ITEMS']],
    [0, {}, { batch: 1 }, []],
    [1, {}, {}, [guestBill]],
    [1, {}, { bills: [] }, []],
    [2, {}, {}, [guestBill, ...batch1, ...batch2]],
    [3, { on_void_accepted: 10, master_docket: 1 }, { orderItemId: 'i1', quantity: 1 }, [hot, cold]],
    [3, everything, { orderItemId: 'i2', quantity: 1 }, []],
    [4, { ...everything, master_docket: 0 }, { batch: 1 }, [...batch1, guestBill]],
    [4, { ...everything, on_accept_new_itr: 2 }, { batch: 2 }, batch2],
    [4, everything, {}, []],
    // A bill that is still on its way, or a guest who pays meanwhile, keeps nothing from the kitchen.
    [4, everything, { batch: 2, bills: [], guestId: 'g1' }, [...batch2, list]],
    [5, everything, { batch: 2 }, []],
    [6, { on_table_change: 1 }, {}, [guestBill]],
    [6, { on_table_change: 2 }, {}, transfers],
    [7, { master_docket: 1 }, {}, [list]],
    [7, {}, {}, []],
    [8, {}, { batch: 2 }, [guestBill]],
    [9, everything, { orderItemId: 'i1', quantity: 1 }, [hot, grill, cold, list]],
    [9, { master_docket: 1 }, { orderItemId: 'i1', quantity: 1 }, []],
    [10, everything, { batch: 1 }, []],
  ])('type %i with %o for %o', (type, settings, request, expected) => {
    // Order counts as well: the bill comes first for type 2 and last for type 4.
    expect(titles(print(restaurantWith(settings), type, request))).toEqual(expected)
  })

  test('has the dishes alone that are accepted with it, but the whole bill', () => {
    const slips = print(restaurantWith({ on_accept_new_order: 3 }), 4, { batch: 1, dishes: ['i1'] })
    // Leaves out the last slip, the bill, and gathers the dish ids of the others; slips without a
    // `dishes` list add nothing.
    expect(new Set(slips.slice(0, -1).flatMap((slip) => ('dishes' in slip ? slip.dishes : [])))).toEqual(
      new Set(['i1']),
    )
    // Choosing dishes must not shorten the bill, so it has to match the one that type 1 prints.
    expect(textOf(slips.at(-1)!)).toBe(textOf(print(restaurantWith({}), 1)[0]))
  })

  test('depends on payment where guests pay at the counter first', () => {
    const prepaid = (settings: object) => restaurantWith(settings, { global: { is_pos_prepaid_enabled: 1 } })
    const paid = { batch: 1, bills: [{ ...bill, balance: 0 }] }
    // An unpaid order brings nothing here, while the next line shows that one placed by "user"
    // prints in full.
    expect(print(prepaid(everything), 4, { batch: 1 })).toEqual([])
    expect(print(prepaid(everything), 4, { batch: 1, order: { ...order, order_by: 'user' } })).toHaveLength(7)
    expect(titles(print(prepaid(everything), 4, paid))).toEqual([...batch1, list, guestBill])
    // Type 8 prints the bill and then batch 2, although the request names batch 1. The master list
    // follows only where the settings ask for it.
    expect(titles(print(prepaid(everything), 8, paid))).toEqual([guestBill, ...batch2, list])
    expect(titles(print(prepaid({}), 8, paid))).toEqual([guestBill, ...batch2])
  })

  test('changes with dishes that print one by one, and with lists beside split dockets', () => {
    const custom = {
      ...restaurantWith({}),
      custom_print: [
        { item_id: 'nasi', count: 2 },
        { item_id: 'set', count: 0 },
      ],
    }
    const single = print(custom, 0, { batch: 1, counterId: 'hot' }).map(textOf)
    // Two nasi lemak with a count of 2 make 2 x 2 = 4 dockets of one each.
    expect(single.filter((text) => text.includes('NUMBER OF ITEMS: 1') && text.includes('BEREMPAH|1'))).toHaveLength(4)
    // The set has a count of 0 and stays on the ordinary docket, which now holds 1 item instead of
    // 3.
    expect(single[0]).toContain('NUMBER OF ITEMS: 1')
    expect(single[0]).toContain('FAMILY SET|1')

    const split = restaurantWith({ on_accept_new_itr: 2, separate_docket: 1, master_counter_itr_list: 1 })
    // The same dish twice gives two separate dockets for one counter, followed by the list that
    // sums them up.
    const later = print(split, 4, {
      batch: 2,
      order: { ...order, items: [order.items![4], order.items![4]] },
    })
    expect(titles(later)).toEqual([hot, hot, 'hot MASTER COUNTER LIST'])
    expect(textOf(later[2])).toContain('THESE ARE NEW ITEMS ADDED TO THIS ORDER BY THE CUSTOMER.')
  })
})

test('a change of table tells each kitchen printer the way', () => {
  // The hot kitchen's printer comes first. The last row's text ends in a blank of its own, hence
  // two blanks before the mark.
  expect(textOf(print(restaurantWith({ on_table_change: 2, feed_point: 3 }), 6)[0])).toBe(
    `${slip`
    to 10.0.0.2:9100
    ---
    INVOICE NO: #KK0305 <snc>
    ---
    Table Transfer <sbc>
    ---
    OLD: 5 ----> NEW: 7
  `}  <snc>`,
  )
})

test('new dishes stand out on the master list, and why it is printed', () => {
  const list = textOf(print(restaurantWith({ on_accept_new_itr: 4, master_docket: 1 }), 4, { batch: 2 })[0])
  // The set belongs to batch 1 and is listed without "(NEW)", so the list shows earlier dishes
  // beside those just added.
  expect(list).toContain('FAMILY SET|1')
  expect(list).toContain('CRèME BRûLéE (NEW)|1')
  expect(list).toContain('TYPE: ORDER UPDATED')
})

test("a docket follows the restaurant's own table of fields, and loses nothing that the table forgets", () => {
  // An empty setting prints in the header under its raw key, here CUSTOMER_PHONE. This order
  // matches `o_type` 1 but not 2, so the invoice number stands at the foot and the table is
  // missing.
  const counter_receipt = {
    order_type: { show: 1, section: 'f', fs: 'l' },
    customer_phone: {},
    invoice_no: { name: 'Invoice No', o_type: 1, section: 'f' },
    table: { o_type: 2 },
  }
  const house = restaurantWith({
    on_accept_new_itr: 2,
    configurable_settings: { counter_receipt },
    show_op_order_id: 15,
  })
  // The only dish has no counter, so its docket goes to the master printer. Null allergies leave
  // out that whole section.
  const online = {
    ...order,
    platform: 'grabfood',
    op_no: 'GF-9',
    order_by: 'auto',
    items: [order.items![5]],
    allergic_items: null,
  }
  // Title and order number print although the restaurant's table has no entry for them. The large
  // order type from the footer settings shows the platform's name.
  expect(textOf(print(house, 4, { batch: 2, order: online })[0])).toBe(slip`
    to 10.0.0.1:9100
    UNMAPPED ITEMS <mbc>
    ---
    ORDER NO: #12 <mbc>
    ---
    CUSTOMER_PHONE: 60123456789
    ---
    ITEM NAME|QTY <mbl>
    ---
    CRèME BRûLéE|1 <mbl>

    ---
    GRABFOOD <lnc>
    ---
    NOTES <mnc>
    ---
    GO TO SECTIONS & COUNTERS ON CORVANA RADAZOR APP TO MAP THESE ITEMS TO COUNTERS <mnl>
    ---
    INVOICE NO: KK0305 ( GF-9 )
    ---
  `)
})

describe('in the old format', () => {
  // `response_format: 0` selects the old format.
  const old = { ...everything, response_format: 0, sname: 1, uname: 1 }

  test('every slip has the names that the old layouts read', () => {
    // Old layouts get the letters as stored, so the invoice number stays in small letters.
    const body = {
      Order_seq: '12',
      Table: '7',
      Invoice_No: '#kk0305',
      Date: '2024-03-05',
      Time: expect.stringContaining('PM'),
      sname: 'Siti',
      uname: 'Aida',
    }
    const dish = { name: 'Nasi Lemak Ayam Berempah', qty: 1, strike: 1 }
    // Cutting off the two labels and the bill leaves four slips of the new batch. Four for the
    // void and two for the declined dish follow, ten in all, which fixes the positions 4 and 7
    // used below.
    const slips = [
      ...print(restaurantWith(old), 4, { batch: 1 }).slice(2, -1),
      ...print(restaurantWith(old), 3, { orderItemId: 'i1', quantity: 1 }),
      ...print(restaurantWith(old), 5, { batch: 1 }),
    ]
    expect(slips.map((record) => 'counterName' in record && record.counterName)).toEqual([
      'Hot Kitchen',
      '10.0.0.9:9100',
      'Cold Kitchen',
      'Master Order List',
      'Hot Kitchen',
      'Cold Kitchen',
      'Master Order List',
      'Master Docket',
      'Hot Kitchen',
      'Master Docket',
    ])
    for (const record of slips) expect(record).toMatchObject({ type: 'counter', body })
    // The first slip of the void, for the hot kitchen; its notes open with what happened, then
    // why.
    expect(slips[4]).toMatchObject({
      items: [dish],
      note: ['Void Item', 'REASON: dish out of stock', expect.any(String)],
    })
    expect(slips[7]).toMatchObject({ items: [dish] })
  })
})

describe('what the kitchen must not misread', () => {
  const restaurant = restaurantWith(everything)
  const [dish] = order.items!

  test('a dish by weight has its unit on docket and bill', () => {
    // Without set parts and add-ons, the weighed dish is the only thing left to print.
    const items = [{ ...dish, item_quantity: 600, unit: 'gm', combo_items: [], addons: [] }]
    const slips = print(restaurant, 4, { batch: 1, order: { ...order, items } }).map(textOf)
    // Collects the slips that lack the unit, so a failure shows their full text.
    expect(slips.filter((text) => !text.includes('600 gm'))).toEqual([])

    // A base quantity of 100 could bring "x 100gm" into the dish's text, which must not stand
    // beside a quantity in grams.
    const priced = { ...order, items: [{ ...items[0], base_qty: 100 }] }
    const oldFormat = restaurantWith({ ...everything, response_format: 0 })
    const old = JSON.stringify(print(oldFormat, 4, { batch: 1, order: priced }))
    expect(old).toContain('"unit":"gm"')
    expect(old).not.toContain('x 100gm')
  })

  test('a void without a reason says that it is one', () => {
    // With no reason stored, the docket must still carry the sentence that the dish is canceled.
    const void_items = [{ ...dish, item_status: 1, decline_reason: null }]
    const [docket] = print(restaurant, 3, {
      order: { ...order, void_items },
      orderItemId: dish.order_item_id!,
      quantity: 1,
    })
    expect(textOf(docket)).toContain('THIS ITEM IS CANCELED FROM THIS ORDER')
  })

  test("the guests' note stays off the docket of what staff have added under the same number", () => {
    // Two copies of one dish share batch 2 and differ in who ordered them. That name is also their
    // id, so `dishes` can pick one at a time.
    const items = ['user', 'MM'].map((order_by) => ({ ...dish, order_item_id: order_by, order_by, itr: 2 }))
    const shared = { ...order, items, special_notes: [{ itr: 2, note: 'No peanuts' }] }
    const docketOf = (id: string) => textOf(print(restaurant, 4, { batch: 2, order: shared, dishes: [id] })[0])
    // The note belongs to batch 2 as a whole, yet only the guest's dish may bring it along.
    expect(['user', 'MM'].map((id) => docketOf(id).includes('NO PEANUTS'))).toEqual([true, false])
  })

  test('a label in the old format names invoice, table and time', () => {
    const [label] = print(restaurantWith({ ...everything, response_format: 0 }), 4, { batch: 1 })
    // Asks for at least one letter or digit, so an empty text fails.
    const filled = expect.stringMatching(/\w/)
    expect(label).toMatchObject({ type: 'sticker_printer', body: { Invoice_No: filled, Table: filled, Time: filled } })
  })

  test('a null in one of its lists or for one, or a time zone that nobody knows, keeps no order from the kitchen', () => {
    const printed = (from: typeof order, time_zone: string) =>
      print({ ...restaurantWith(everything), time_zone }, 4, { batch: 1, order: from }).map(textOf)
    // Puts a null at the head of every list of objects by editing the order's JSON text.
    const withNulls = { ...JSON.parse(JSON.stringify(order).replaceAll('[{', '[null,{')), void_items: null }
    // Makes sure that the replacement took hold; otherwise the comparison below would prove
    // nothing.
    expect(withNulls.items).toContain(null)
    const slips = printed(order, 'Asia/Kuala_Lumpur')
    // A zone with a trailing blank and an unknown one must both give the very slips of the correct
    // zone, times included.
    for (const zone of ['Asia/Kuala_Lumpur ', 'Asia/Kuala']) expect(printed(withNulls, zone)).toEqual(slips)
  })
})
