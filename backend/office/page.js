/** Title and figures of each section. */
const sections = {
  orders: ['Orders', 'orders', 'methods'],
  reports: ['Reports', 'days', 'methods', 'cash'],
  tableservice: ['Table Service', 'floors', 'orders'],
  tables: ['Tables', 'floors'],
  'table-bookings': ['Table Bookings', 'floors'],
  menu: ['Menu', 'dishes'],
  analytics: ['Restaurant Analytics', 'days', 'methods', 'dishes'],
  'section-counters': ['Sections & Printers', 'printers'],
  inventory: ['Inventory', 'dishes'],
  discounts: ['Promotions', 'discounts'],
  'restaurant/restaurant-details': ['Restaurant Details', 'details', 'printers'],
  'help-center': ['Help Center', 'details'],
  lock: ['Locked', 'wayOn', 'details'],
}

/**
 * Read once, when the page loads. Later changes of section don't touch it, and link() copies these
 * parameters into each address, so a reload still has its token and restaurant.
 */
const opened = new URLSearchParams(location.search)
const token = opened.get('token')
const $ = (id) => document.getElementById(id)
/**
 * Outside the app's web view there is no ReactNativeWebView, and sending does nothing.
 */
const send = (message) => window.ReactNativeWebView?.postMessage(JSON.stringify(message))

/** A control for every message that a page can send. */
function controlsOf({ days, order_id, cashEntry, table, printer, dkick_code, print_data, fileUrl, promotionReport }) {
  const restaurant_id = opened.get('rest_id')
  // Days come newest first: with 2027-01-02 and 2027-01-01, the first fills "End of day" and the
  // reports, and the second gets a button of its own.
  const [today, ...earlier] = days
  const endOf = (date) => ({ action: 'eod_report', restaurant_id, date })
  // `more` comes last, so it can override the defaults. Called without an action, as for the
  // payload of Promotions, the undefined key vanishes in JSON.stringify.
  const report = (action, more) => ({ action, restaurant_id, authorizationToken: token, start_date: today, ...more })
  const about = (action) => ({ action, order_id, data: { itr: 1 } })
  return {
    Print: {
      'Latest bill': { order_id, type: 1 },
      'Cash slip': { restaurant_id, ...cashEntry },
      'Cashier report': { action: 'cashier_report_print', restaurant_id },
      'End of day': endOf(today),
      ...Object.fromEntries(earlier.map((date) => [`End of ${date}`, endOf(date)])),
      'Test print': { action: 'test_print', printer_ip: printer },
      'Table QR': { action: 'dynamicQR', ...table },
      'Composed slip': { action: 'new_print_format', print_data },
      'Open drawer': { action: 'dkick', dkick_code, printerName: printer },
      'Printer status': { action: 'printer_status', ip: printer },
      'Start print queue': { action: 'init_print_queue' },
    },
    Download: {
      'Sales over time': report('download_sales_report', { report_type: 1, end_date: today }),
      'Sales by method': report('download_sales_report', { report_type: 2, end_date: today }),
      Day: report('download_eod'),
      'Range of days': report('download_eod_daterange', { end_date: today }),
      Orders: report('download_order_report'),
      Dishes: report('download_dish_report'),
      'Add-ons': report('download_addons_report'),
      Cash: report('download_cash_report'),
      Promotions: { action: 'download_custom_report', endpoint: promotionReport, date: today, payload: report() },
      'Stock status': report('download_inventory_status_report'),
      Stock: { action: 'download_inventory_report', url: fileUrl },
      Purchases: { action: 'download_inventory_purchase_order_report', url: fileUrl, date: today },
      'Stored file': { action: 'download_s3_url', url: fileUrl, date: today },
    },
    Ring: {
      'New order': about('order_created'),
      'Order updated': about('order_updated'),
      'Order accepted': about('order_accepted'),
      'Order declined': about('order_declined'),
      'Table calls': { action: 'table_notification', data: table },
      'Table wants to pay': { action: 'cash_collect', data: table },
    },
    App: {
      'Device id': { action: 'get_uniqueDeviceID' },
      'Call a guest': { action: 'dial_call', phone: '+60123456701' },
      English: { action: 'pos_app_language_change', language: 'en-US' },
      Bahasa: { action: 'pos_app_language_change', language: 'id-ID' },
      'Go to dashboard': { action: 'rnRedirection', rnAppNavigateAction: 'Dashboard' },
      'Go to insights': { action: 'rnRedirection', rnAppNavigateAction: 'AI-Powered Insights' },
      'Go to reports': { action: 'reports' },
      'Go to printers': { action: 'sectionsPrinters', tabUrl: 'tab=figures' },
      'App settings': { action: 'app_setting' },
      'Renew token': { action: 'staffAuthTokenUpdate', authorizationToken: `Bearer ${token}` },
      'Log out': { action: 'logout' },
    },
  }
}

/**
 * Each tab has a label and a function that turns the server's answer and the section's figure
 * names into a list of cards. The key goes into the address as `tab`. 'wayOn' is no table from the
 * server, so it is caught before the lookup in `figures`.
 */
const tabs = {
  figures: [
    'Figures',
    ({ figures }, names) => names.map((name) => (name === 'wayOn' ? wayOnCard() : tableCard(figures[name]))),
  ],
  messages: ['Messages', ({ samples }) => Object.entries(controlsOf(samples)).map(controlCard)],
  parameters: ['Parameters', () => [parameterCard()]],
}

function parameterCard() {
  // Only the first four characters of the token are shown: "abcdefgh" appears as "abcd…".
  const rows = [...opened].map(([name, value]) => [name, name === 'token' ? `${value.slice(0, 4)}…` : value])
  return tableCard({ title: 'Opened with', columns: ['Name', 'Value'], rows })
}

/**
 * Properties are set on the element object, so they need their DOM names, such as ariaLabel or
 * onclick. Strings are appended as text, so a guest's name with angle brackets shows as typed and
 * makes no markup.
 */
function make(tag, properties, ...children) {
  const element = Object.assign(document.createElement(tag), properties)
  element.append(...children)
  return element
}

const card = (title, ...content) => make('section', { ariaLabel: title }, make('h2', {}, title), ...content)

function tableCard({ title, columns, rows }) {
  // append() would write null out as the word "null", so empty cells become ''.
  const row = (tag, cells) => make('tr', {}, ...cells.map((cell) => make(tag, {}, cell ?? '')))
  return card(title, make('table', {}, row('th', columns), ...rows.map((cells) => row('td', cells))))
}

function controlCard([title, messages]) {
  const button = ([label, message]) => make('button', { onclick: () => send(message) }, label)
  return card(title, ...Object.entries(messages).map(button))
}

/** A restaurant without an order desk of its own begins at the lock. */
function wayOnCard() {
  const text = 'This restaurant works in the back office alone. The real one asks staff for their PIN here.'
  return card('No PIN needed in this sample', make('p', {}, text), link('Go on to the orders', 'orders', 'figures'))
}

function link(title, section, tab, isCurrent) {
  // `tab` comes after the opening parameters and so replaces the tab the page was opened with.
  const href = `/office/${section}?${new URLSearchParams({ ...Object.fromEntries(opened), tab })}`
  const onclick = (event) => {
    event.preventDefault()
    // A click on the current link only draws again with new figures; a history entry for it would
    // make the back button seem to do nothing.
    if (!isCurrent) history.pushState(null, '', href)
    void show()
  }
  return make('a', { href, onclick, ariaCurrent: isCurrent ? 'page' : null }, title)
}

async function ask(path) {
  const reply = await fetch(`/office/api/${path}`, { headers: { authorization: `Bearer ${token}` } })
  if (!reply.ok) throw new Error(reply.status === 401 ? 'Please log in again.' : 'The server does not answer.')
  return reply.json()
}

async function show() {
  // Kept for the check at the end: the address may change while the figures are on their way.
  const { href, pathname, search } = location
  // Object.hasOwn rather than a plain lookup, so that a path like /office/constructor doesn't find
  // something inherited. Unknown sections fall back to the orders, and a missing tab to the
  // figures.
  const known = (table, key, usual) => (Object.hasOwn(table, key) ? key : usual)
  const section = known(sections, pathname.slice('/office/'.length), 'orders')
  const tab = known(tabs, new URLSearchParams(search).get('tab'), 'figures')
  const [title, ...names] = sections[section]
  $('title').textContent = title
  $('sections').hidden = opened.get('hideSidebar') === 'true'
  const sectionLinks = Object.entries(sections).map(([key, [name]]) => link(name, key, tab, key === section))
  $('sections').replaceChildren(...sectionLinks)
  $('tabs').replaceChildren(...Object.entries(tabs).map(([key, [name]]) => link(name, section, key, key === tab)))
  $('answers').hidden = tab !== 'messages'
  // A failed request becomes a card with its message, so the title and links drawn above stay
  // usable.
  const cards = await ask('figures').then(
    (books) => {
      $('restaurant').textContent = `Sample back office of ${books.name}`
      return tabs[tab][1](books, names)
    },
    ({ message }) => [card(message)],
  )
  // If someone goes from Menu to Tables before Menu has its answer, that answer is dropped here
  // and the later call fills the page.
  if (location.href === href) $('content').replaceChildren(...cards)
}

/** Passes on what guests do, each thing once; the mark outlives a change of section, so nothing falls between. */
async function followGuests() {
  for (;;) {
    try {
      // Session storage lasts through a reload of this browser tab, so the page goes on from its
      // last mark instead of starting anew.
      const { after = '', told = [] } = JSON.parse(sessionStorage.getItem('news') ?? '{}')
      const { messages, mark } = await ask(`news?after=${after}`)
      for (const message of messages.filter((one) => !told.includes(JSON.stringify(one)))) {
        // Only messages about orders are remembered. The same action on the same order is told
        // again only with another `itr`, while a table may call twice and is passed on both times.
        if (message.order_id) told.push(JSON.stringify(message))
        send(message)
      }
      // Saved after sending: if something fails before this, the old mark brings the same messages
      // again. The cap of 200 keeps the stored list from growing on and on.
      sessionStorage.setItem('news', JSON.stringify({ after: mark, told: told.slice(-200) }))
    } catch {
      // A pause after a failure, or a server that is down would be asked again without end at full
      // speed.
      await new Promise((later) => setTimeout(later, 3000))
    }
  }
}

addEventListener('message', ({ origin, data }) => {
  // Messages from a page of another origin don't reach the log.
  if (origin !== location.origin) return
  $('log').prepend(make('li', {}, `${new Date().toLocaleTimeString()}  ${JSON.stringify(data)}`))
  // The newest line is on top, so the child at index 50 is the oldest of 51 and goes.
  $('log').children[50]?.remove()
})
// pushState changes the address without loading, so going back or forward needs this to draw the
// section again.
addEventListener('popstate', show)
send({ action: 'init_print_queue' })
void show()
void followGuests()
