/*
 * Runs the host's printers against two virtual ones on local ports, and compares what came out on
 * paper with what was handed over. Before each test come new printers, a new folder and a first
 * host; startAgain() puts another host on the same files, which is how the tests look at a
 * restart. slip() sends what prints at once or not at all, docket() what the host sees through,
 * and both then poll stateOf() for the outcome. A typical test sets a fault, hands over slips in
 * an order that matters, lifts the fault and reads the paper with linesOn().
 */
import { chmodSync, mkdirSync, mkdtempSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Print } from '../../backend/printers/paper'
import { VirtualPrinter } from '../../backend/printers/virtualPrinter'
import { freePorts } from '../../e2e/system'
import type { DocketTag, SlipToPrint } from '../../src/common/hostCalls'
import { createPrinters, type Printers } from './index'
import { patience } from './slip'

let kitchen: VirtualPrinter
let bar: VirtualPrinter
let journal: string
/**
 * Helpers read this variable at each use, so a wait that began under one host goes on with the
 * next one after startAgain().
 */
let printers: Printers
/**
 * The virtual printers call this through a closure, so a test can put in its own function after
 * they have started.
 */
let onPrint = () => {}

beforeEach(async () => {
  // The shared patience object is changed in place, because the lanes read their limits from it
  // while they wait. Its nested unconfirmed is copied first, so that the other limits in there
  // stay as they are.
  const unconfirmed = { ...patience.unconfirmed, isNew: 500 }
  Object.assign(patience, { poll: 40, unconfirmed, trouble: 400, retry: 30, docket: 20_000, dish: 500 })
  kitchen = await startPrinter('Kitchen')
  bar = await startPrinter('Bar')
  // The host puts its other files beside the journal, so a folder of its own keeps one test's
  // memory out of the next.
  journal = join(mkdtempSync(join(tmpdir(), 'printers-')), 'printed')
  printers = createPrinters({ journal, isPrinterAddress: () => true })
})
afterEach(() => Promise.all([kitchen.close(), bar.close()]))

async function startPrinter(name: string) {
  const printer = new VirtualPrinter(name, await freePorts(1), () => onPrint())
  await printer.start()
  return printer
}

const inBase64 = (text: string) => Buffer.from(`${text}\n`).toString('base64')

/**
 * Has no limit of its own: a slip that stays undecided runs into the test's timeout. An id that
 * the host doesn't know gives the trouble "host" at once, so print() has to be called first. That
 * it isn't awaited does no harm, as it notes the slip before its first pause.
 */
async function outcomeOf(id: string) {
  for (;;) {
    const state = printers.stateOf(id)
    if ('printed' in state) return state
    await delay(5)
  }
}

/**
 * The text serves as id unless another is given, so sending the same text twice means sending the
 * same slip twice.
 */
async function slip(printer: VirtualPrinter, text: string, id = text) {
  void printers.print({ id, address: addressOf(printer), bytes: inBase64(text) })
  return outcomeOf(id)
}

const addressOf = ({ port }: VirtualPrinter) => `127.0.0.1:${port}`

/**
 * Dockets share this tag unless a test overrides parts of it, so by default they belong to one
 * print, "accepted". It has neither dishes nor isAskedFor, so a plain docket asks for no dish and
 * isRepeat() is false for it.
 */
const hotTag: DocketTag = {
  orderId: 'o1',
  itr: 1,
  counterId: 'hot',
  printId: 'accepted',
  isByHand: false,
  printsAt: 'hot',
  order: '#3-1',
  counter: 'Hot Kitchen',
  device: 'tablet',
  source: { name: 'accepted', ask: {} },
}

/**
 * What is in "more" goes last and can replace the id or the bytes too. That is why the outcome is
 * asked for by slip.id and not by the text.
 */
function docket(text: string, tag: Partial<DocketTag> = {}, more: Partial<SlipToPrint> = {}) {
  const slip = { id: text, address: addressOf(kitchen), bytes: inBase64(text), docket: { ...hotTag, ...tag }, ...more }
  void printers.print(slip)
  return outcomeOf(slip.id)
}

/**
 * Replaces the variable and nothing else. Where dockets still wait, the tests call finish() on the
 * earlier host before this.
 */
const startAgain = () => (printers = createPrinters({ journal, isPrinterAddress: () => true }))

/**
 * Gives all lines since the test began, without cuts. Later checks in a test therefore slice off
 * what they have seen before.
 */
const linesOn = (printer: VirtualPrinter) =>
  printer.prints.flatMap((print: Print) => (print.kind === 'line' ? print.runs.map((run) => run.text) : []))

test('a printer prints whole slips in the order of their arrival, each once', async () => {
  const texts = Array.from({ length: 8 }, (_, index) => `Docket ${index}`)
  // Sixteen calls with eight ids. The second call for an id finds the first still without an
  // outcome and returns, and both callers then read the same state. Eight lines are right, sixteen
  // would be wrong.
  const outcomes = await Promise.all([...texts, ...texts].map((text) => slip(kitchen, text)))
  expect(outcomes.every(({ printed }) => printed)).toBe(true)
  expect(linesOn(kitchen)).toEqual(texts)

  // The new host finds "in passing Docket 3" in the journal, so print() returns before it looks
  // for a lane and stateOf() says printed.
  startAgain()
  expect(await slip(kitchen, 'Docket 3')).toEqual({ printed: true })
  expect(linesOn(kitchen)).toEqual(texts)
})

test('a printer in trouble holds up nobody else and its slips are told as unprinted', async () => {
  await kitchen.setFault('paper')
  // Not awaited, so that the bar's slip is sent while the kitchen's is under way. Each address has
  // its own lane, so neither waits for the other.
  const waiting = slip(kitchen, 'Nasi Lemak')
  expect(await slip(bar, 'Teh Tarik')).toEqual({ printed: true })
  expect(await waiting).toEqual({ printed: false, trouble: 'paper' })

  await kitchen.setFault('off')
  expect(await slip(kitchen, 'Nasi Lemak')).toMatchObject({ printed: false })

  // A failed slip isn't settled, and its state already has an outcome. So the same id may be sent
  // again: after two failures the third try prints, and the paper shows the text once.
  await kitchen.setFault('none')
  expect(await slip(kitchen, 'Nasi Lemak')).toEqual({ printed: true })
  expect(linesOn(kitchen)).toEqual(['Nasi Lemak'])
})

test('dockets wait for their printer in their order, others pass them, and one by hand replaces its own', async () => {
  await kitchen.setFault('off')
  const waiting = [docket('First'), docket('Second round', { itr: 2 }), docket('Third round', { itr: 3 })]
  // A bill doesn't queue behind the three dockets. It learns at once that the printer is away.
  expect(await slip(kitchen, 'Bill')).toEqual({ printed: false, trouble: 'away' })
  await kitchen.setFault('paper')
  await expect.poll(() => printers.stateOf('Third round')).toEqual({ waitsFor: 'paper' })

  // Both slips have the same printId and so are two parts of one print: the second doesn't replace
  // the first. Together they replace "Second round", which has the same itr and counter. That one
  // still gets an outcome, or Promise.all below would not end.
  const byHand = { itr: 2, printId: 'by hand', isByHand: true }
  waiting.push(docket('Again 1/2', byHand), docket('Again 2/2', byHand))
  await kitchen.setFault('none')
  await Promise.all(waiting)
  expect(linesOn(kitchen)).toEqual(['First', 'Third round', 'Again 1/2', 'Again 2/2'])
})

test('what staff print once more says so at every counter that has some of it', async () => {
  await docket('Set', { dishes: ['set'] })
  // The counter first heard of "set" from the print "accepted". Another printId that staff have
  // asked for is therefore a repeat, and stays one for the second slip, since remembering a docket
  // keeps the first print's name.
  const again = { dishes: ['set'], printId: 'again', isAskedFor: true }
  await Promise.all([docket('Set 1/2', again), docket('Set 2/2', again)])
  // One known dish is enough for the mark, although the tea is new.
  await docket('Set and tea', { ...again, dishes: ['set', 'tea'], printId: 'third' })
  // This comes out of the same printer, but memory goes by printsAt, and nobody at "bar" has heard
  // of the set.
  await docket('Drink', { ...again, printsAt: 'bar' })
  await docket('After a decline', { dishes: ['set'], printId: 'accepted anew' })
  await docket('Rice', { ...again, dishes: ['rice'], isByHand: true })
  await docket('One more rice', { dishes: ['rice'], changes: 'rice', printId: 'put back' })
  // A change that adds to an unknown dish counts as its first print. So the two soups that staff
  // ask for next are a repeat, though no docket for soup came before.
  await docket('A soup is back', { dishes: ['soup'], changes: 'soup', tells: ['back'], units: [1], printId: 'back' })
  await docket('Two soups', { ...again, dishes: ['soup'] })
  const repeated = ['Set 1/2', 'Set 2/2', 'Set and tea'].flatMap((text) => ['REPRINTED', text])
  const news = ['Drink', 'After a decline', 'Rice', 'One more rice', 'A soup is back']
  expect(linesOn(kitchen)).toEqual(['Set', ...repeated, ...news, 'REPRINTED', 'Two soups'])
})

test('what changes a dish stays behind its docket, and is moot once staff have printed that by hand', async () => {
  await kitchen.setFault('off')
  // Makes the trouble known before the deadline of 100 ms, so that the outcome below can name it.
  expect(await printers.troubleAt(addressOf(kitchen))).toBe('away')
  const dishes = ['set']
  const until = Date.now() + 100
  const ordered = docket('Two sets', { dishes }, { until })
  // A change belongs to no round of its counter, so itr and counterId are taken out of the shared
  // tag.
  const change = { changes: 'set', itr: undefined, counterId: undefined }
  const changed = [
    docket('One off', change),
    docket('One more', { ...change, dishes }),
    docket('Tea', { dishes: ['tea'], itr: 2 }),
  ]
  // The changes have no deadline of their own. They end with the docket of their dish, because the
  // kitchen can't make sense of them without it. The tea has nothing to do with the set and
  // prints.
  expect([await ordered, await changed[0], await changed[1]]).toEqual(
    Array(3).fill({ printed: false, trouble: 'away' }),
  )
  await kitchen.setFault('none')
  await changed[2]
  for (const id of ['Two sets', 'One off', 'One more']) printers.dockets.printAgain(id)
  await outcomeOf('One more')
  expect(linesOn(kitchen)).toEqual(['Tea', 'Two sets', 'One off', 'One more'])

  await kitchen.setFault('off')
  void docket('Three soups', { dishes: ['soup'], itr: 3 })
  const changes = ['one', 'another'].map((id) =>
    docket(`${id} off`, { ...change, changes: 'soup', tells: [id], printId: id }),
  )
  // It was asked for between the two.
  const byHand = { printId: 'by hand', isByHand: true, isAskedFor: true }
  // Replaces "Three soups", which has the same itr, and says that it has taken the change "one"
  // into account. So "one off" is settled without paper, while "another off", which it doesn't
  // know, prints after it.
  void docket('Two soups by hand', { dishes: ['soup'], tells: ['one'], itr: 3, ...byHand })
  await kitchen.setFault('none')
  await Promise.all(changes)
  expect(linesOn(kitchen).slice(4)).toEqual(['Two soups by hand', 'another off'])
})

test('a void waits for the docket of its dish. If that comes late, the kitchen reads of the void once more', async () => {
  // By default the dish's docket dates from after this host's memory began, so the void has to
  // wait for it. A time one minute back lies before that memory, and then the kitchen may have
  // read the docket already.
  const off = (dish: string, docketSince = Date.now() + 1) =>
    docket(`No ${dish}`, { changes: dish, tells: [`no ${dish}`], printId: `no ${dish}`, docketSince })
  // What the kitchen had heard of before this host first ran, nobody knows. Nor does the host when it starts again.
  await off('rice', Date.now() - 60_000)
  // The start of the memory is read back from its file. If a restart set it to now, the host would
  // forget since when it can tell what was printed.
  startAgain()
  void off('noodles', Date.now() - 60_000)
  const early = off('cake')
  await docket('Cake', { dishes: ['cake'] })
  await early
  expect(linesOn(kitchen)).toEqual(['No rice', 'No noodles', 'Cake', 'No cake'])
  // Of a server that doesn't say which dishes it has printed.
  await docket('Round', { orderId: '7', isAskedFor: true })
  void docket('No tea', { orderId: '7', changes: 'tea', docketSince: Date.now(), printId: 'no tea' })
  await docket('Ice')
  expect(linesOn(kitchen).slice(4)).toEqual(['Round', 'No tea', 'Ice'])

  // No docket for soup has come, and the void still prints in the end. When the docket does
  // arrive, the void must follow it once more, marked, or the kitchen would cook the soup.
  await off('soup')
  await docket('Soup', { dishes: ['soup'] })
  await outcomeOf('No soup')
  expect(linesOn(kitchen).slice(7)).toEqual(['No soup', 'Soup', 'REPRINTED', 'No soup'])
})

test('a docket from a till that did not know what the kitchen has read is followed by that', async () => {
  const byHand = { dishes: ['pie'], isAskedFor: true }
  // An empty tells says that the till knew of no changes. Leaving it out would say nothing about
  // them.
  await docket('Three pies', { dishes: ['pie'], tells: [] })
  const off = (id: string) => docket(id, { changes: 'pie', tells: [id], units: [-1], printId: id, itr: undefined })
  await off('One off')
  startAgain()
  await off('Another off')
  // This docket knows of "One off" but not of "Another off", and whoever goes by it forgets the
  // rest. So "Another off" has to be read again after it. The next docket names both, and nothing
  // follows.
  await docket('Two pies', { ...byHand, tells: ['One off'], printId: 'by hand' })
  await outcomeOf('Another off')
  await docket('One pie', { ...byHand, tells: ['One off', 'Another off'], printId: 'by hand again' })
  const read = ['Three pies', 'One off', 'Another off']
  const again = ['Two pies', 'Another off', 'One pie'].flatMap((text) => ['REPRINTED', text])
  expect(linesOn(kitchen)).toEqual([...read, ...again])
})

test('where two tills have called off the same, the kitchen reads only what sets its number right', async () => {
  // Both slips tell of the same change under the same printId. After the first the counter makes 2
  // - 2 = 0 teas, yet the second prints too, as a print may need several slips.
  const onTwoSlips = { changes: 'tea', units: [-2], tells: ['tea off'], printId: 'tea off' }
  // Of the pies, 3 are wanted and made. Two off gives 1 and 1. The same from the other till gives
  // -1 wanted and 0 made. One more off gives -2 and 0, which changes nothing at the stove, so it
  // stays off paper. Its second slip has the same change and isn't counted again. Then +1 gives
  // -1, +1 gives 0, and the third +1 gives 1 wanted with 0 made: "Three are" prints.
  const slips = [
    ['Two teas', { dishes: ['tea'], tells: [], units: [2] }],
    ['One tea off', onTwoSlips],
    ['Another tea off', onTwoSlips],
    ['Three pies', { dishes: ['pie'], tells: [], units: [3] }],
    ['Two off', { changes: 'pie', units: [-2] }],
    ['The same two off', { changes: 'pie', units: [-2] }],
    ['One more off', { changes: 'pie', units: [-1], printId: 'one more' }],
    ['On two slips', { changes: 'pie', units: [-1], tells: ['One more off'], printId: 'one more' }],
    ['One of them is wanted', { changes: 'pie', units: [1] }],
    ['Two are', { changes: 'pie', units: [1] }],
    ['Three are', { changes: 'pie', units: [1] }],
  ] as const
  // One after another, because each outcome rests on what the counter has heard before. The text
  // stands for tells and printId where the entry has none of its own.
  for (const [text, tag] of slips) await docket(text, { tells: [text], printId: text, ...tag })
  const teas = ['Two teas', 'One tea off', 'Another tea off']
  expect(linesOn(kitchen)).toEqual([...teas, 'Three pies', 'Two off', 'The same two off', 'Three are'])
})

test('the kitchen reads once that a dish is off, and of no change that its docket takes into account', async () => {
  const change = { changes: 'set', itr: undefined, counterId: undefined, printId: 'change' }
  const off = { ...change, tells: ['all off'], printId: 'all off' }
  const dishes = ['set']
  await kitchen.setFault('off')
  void docket('Soup')
  void docket('Three sets', { dishes })
  // The id of a docket that still waits, with other bytes: the later version takes its place, so
  // "Two sets" prints and "Three sets" doesn't.
  const byOtherTill = { id: 'Three sets', bytes: inBase64('Two sets') }
  const slips = [
    docket('Of the other till', { dishes, tells: ['one off'] }, byOtherTill),
    docket('One off', { ...change, tells: ['one off'] }),
    docket('Another off', { ...change, tells: ['one off', 'another off'] }),
    docket('All off', off),
    docket('All off', off),
    docket('One more', { ...change, dishes }),
    docket('Off again', { ...off, tells: ['off again'], printId: 'off again' }),
  ]
  await kitchen.setFault('none')
  // A slip that the kitchen has no need to read counts as printed as well. Otherwise whoever sent
  // it would go on trying.
  expect(await Promise.all(slips)).toEqual(slips.map(() => ({ printed: true })))
  startAgain()
  // The change "all off" is known from another print, and that has been read back from the file.
  // So this one is old news.
  await docket('Off as before', { ...off, printId: 'of a docket' })
  expect(linesOn(kitchen)).toEqual(['Soup', 'Two sets', 'Another off', 'All off', 'One more', 'Off again'])
})

test('the host knows after a new start what the kitchen has heard of, on paper or from staff', async () => {
  await docket('Set', { dishes: ['set'] })
  await kitchen.setFault('jam')
  await docket('Tea', { dishes: ['tea'] }, { until: Date.now() + 100 })
  // Striking it off means that staff have told the kitchen. The tea counts as heard of, although
  // it never came onto paper.
  printers.dockets.strikeOff('Tea')
  await kitchen.setFault('none')
  startAgain()
  await docket('Soup', { isTold: true })
  // The host has never had this docket, so the tag that comes along is its one source for what the
  // kitchen was told.
  printers.dockets.strikeOff('never handed over', { ...hotTag, dishes: ['curry'] })
  const byHand = { isByHand: true, isAskedFor: true, printId: 'by hand' }
  await docket('Set again', { ...byHand, dishes: ['set'] })
  await docket('Tea again', { ...byHand, dishes: ['tea'] })
  await docket('Curry again', { ...byHand, dishes: ['curry'] })
  // The counterpart to the others: nobody has heard of laksa, so it prints without the mark.
  await docket('Laksa', { ...byHand, dishes: ['laksa'] })
  const repeated = ['Soup', 'Set again', 'Tea again', 'Curry again'].flatMap((text) => ['REPRINTED', text])
  expect(linesOn(kitchen)).toEqual(['Set', ...repeated, 'Laksa'])
})

test('what waited while the files were copied may be on paper once the copy is put back', async () => {
  await docket('Rice')
  await kitchen.setFault('off')
  const waiting = docket('Laksa')
  // The pause must outlast timeToNote. The memory is taken for a copy if its file was made later
  // than its last note by more than that.
  await delay(2100)
  const folder = dirname(journal)
  // Rice was the first docket and laksa is the second, hence the file 2. The copy is taken while
  // laksa waits, so it doesn't know that laksa prints afterwards.
  const copy = ['dockets/2', 'heard-in-kitchen'].map((name) => ({ name, bytes: readFileSync(join(folder, name)) }))
  const docketSince = Date.now()
  await kitchen.setFault('none')
  await waiting
  // Into a new folder, as owners put it back: in the old one, Windows gives a file of the same name the old one's age.
  renameSync(folder, `${folder}.lost`)
  mkdirSync(join(folder, 'dockets'), { recursive: true })
  for (const { name, bytes } of copy) writeFileSync(join(folder, name), bytes)
  startAgain()
  await outcomeOf('Laksa')
  // The second start shows that the host has stored its doubt: the void from before the copy was
  // put back still doesn't wait for a docket.
  startAgain()
  void docket('No tea', { changes: 'tea', docketSince, printId: 'no tea' })
  await docket('Ice')
  expect(linesOn(kitchen)).toEqual(['Rice', 'Laksa', 'REPRINTED', 'Laksa', 'No tea', 'Ice'])
})

test('a docket that staff ask for counts as printed again if its dish comes onto paper while it waits', async () => {
  const dishes = ['set']
  await docket('Set', { dishes })
  await docket('Void', { changes: 'set', printId: 'void' })
  await kitchen.setFault('off')
  void docket('Put back', { changes: 'set', dishes, printId: 'put back', itr: undefined })
  void docket('By hand', { dishes, printId: 'by hand', isAskedFor: true, isByHand: true })
  await kitchen.setFault('none')
  await outcomeOf('By hand')
  expect(linesOn(kitchen)).toEqual(['Set', 'Void', 'Put back', 'REPRINTED', 'By hand'])

  await kitchen.setFault('off')
  void docket('Parts', { dishes: ['second set'] })
  // When this is handed over, nothing of the second set is on paper yet. The mark shows that
  // repeats are judged when the docket's turn comes.
  void docket('Parts again', { dishes: ['second set'], printId: 'for another counter', isAskedFor: true })
  await kitchen.setFault('none')
  await outcomeOf('Parts again')
  expect(linesOn(kitchen).slice(5)).toEqual(['Parts', 'REPRINTED', 'Parts again'])

  await docket('Tea, cake', { dishes: ['tea', 'cake'] })
  await docket('Cake off', { changes: 'cake', printId: 'cake off' })
  // The cake was called off, but the tea is still known from its docket, and one such dish makes
  // the whole docket a repeat.
  await docket('Both again', { dishes: ['tea', 'cake'], printId: 'of a till that was away', isAskedFor: true })
  expect(linesOn(kitchen).slice(8)).toEqual(['Tea, cake', 'Cake off', 'REPRINTED', 'Both again'])
})

test('dockets that wait, or that are lost, follow their counter to the printer that it is given', async () => {
  await kitchen.setFault('off')
  // The drink is sent to the same printer but belongs to the counter "bar", so moving "hot" must
  // leave it where it is. The deadline of 1 has long passed, which makes "Late" a lost docket at
  // once.
  const waiting = [docket('First'), docket('Drink', { printsAt: 'bar' }), docket('Late', {}, { until: 1 })]
  expect(await waiting[2]).toMatchObject({ printed: false })
  await bar.setFault('off')
  printers.dockets.moveCounter('hot', addressOf(bar))
  await printers.finish()
  // The new address has to be in the files by now, as the next host knows nothing else of the
  // move.
  startAgain()
  await bar.setFault('none')
  expect(await waiting[0]).toEqual({ printed: true })
  printers.dockets.printAgain('Late')
  expect(await outcomeOf('Late')).toEqual({ printed: true })
  await kitchen.setFault('none')
  await waiting[1]
  expect([linesOn(kitchen), linesOn(bar)]).toEqual([['Drink'], ['First', 'Late']])
})

test('a docket that its printer never takes is left to staff, on every device, also after a restart', async () => {
  await kitchen.setFault('jam')
  expect(await printers.troubleAt(addressOf(kitchen))).toBe('fault')
  const until = Date.now() + 100
  await Promise.all([docket('Laksa', {}, { until }), docket('Satay', {}, { until }), docket('Tea', {}, { until })])
  await kitchen.setFault('none')
  startAgain()
  expect(printers.dockets.lost).toMatchObject([
    { id: 'Laksa', order: '#3-1', counter: 'Hot Kitchen', trouble: 'fault' },
    { id: 'Satay' },
    { id: 'Tea' },
  ])
  // Whoever hands it over once more has only missed the answer.
  expect(await docket('Satay')).toEqual({ printed: false, trouble: 'fault' })
  // Once struck off, the laksa is done with, and printAgain() below has no effect on it. Of the
  // two ids only the satay prints.
  printers.dockets.strikeOff('Laksa')
  for (const id of ['Laksa', 'Satay']) printers.dockets.printAgain(id)
  await outcomeOf('Satay')
  // A print by hand for the same round and counter also clears the lost "Tea" from the list.
  await docket('Tea by hand', { printId: 'by hand', isByHand: true })
  expect(printers.dockets.lost).toEqual([])
  expect(linesOn(kitchen)).toEqual(['Satay', 'Tea by hand'])
})

test('a docket whose order no device knows is left to whoever hands it over, and prints once all the same', async () => {
  await kitchen.setFault('off')
  // Without a source no device could show the docket as lost. So the list stays empty, and the
  // outcome alone tells the sender.
  const unknown = { source: undefined }
  const lost = docket('Laksa', { ...unknown, isTold: true }, { until: Date.now() + 100 })
  expect(await lost).toEqual({ printed: false, trouble: 'away' })
  expect(printers.dockets.lost).toEqual([])
  await kitchen.setFault('none')
  startAgain()
  // Three more tries with one id give one docket on paper. It bears the mark although only the
  // first tag, before the restart, said isTold.
  for (const tag of [unknown, hotTag, unknown]) expect(await docket('Laksa', tag)).toEqual({ printed: true })
  expect(linesOn(kitchen)).toEqual(['REPRINTED', 'Laksa'])
})

test('a docket outlives the host that has taken it, and is no repeat because somebody changed the rights to its file', async () => {
  await docket('Satay')
  await kitchen.setFault('off')
  void docket('Laksa')
  await printers.finish()
  await delay(2100)
  // Touches the file's rights but not its text, well after it was written. The host must not take
  // this for a copy put back, so laksa prints without the mark.
  chmodSync(join(dirname(journal), 'dockets', '2'), 0o600)
  startAgain()
  void docket('Rendang')
  await printers.finish()
  await kitchen.setFault('none')
  // The third host on these files. Laksa has now waited through two restarts and rendang through
  // one, and they still print in that order.
  startAgain()
  expect(await outcomeOf('Rendang')).toEqual({ printed: true })
  expect(linesOn(kitchen)).toEqual(['Satay', 'Laksa', 'Rendang'])
})

test('nothing in the files of the dockets keeps the host from its start, or another docket from the kitchen', async () => {
  const until = Date.now() + 60_000
  const noted = (id: string) => ({ id, address: addressOf(kitchen), bytes: inBase64(id), until, tag: { dishes: null } })
  const folder = join(dirname(journal), 'dockets')
  // A list in one file beside the folder is read as well. Of its entries the last is whole enough
  // to print, even with null for its dishes.
  writeFileSync(`${folder}.json`, JSON.stringify([null, 7, { id: 'Satay', lost: 'x' }, noted('Laksa')]))
  startAgain()
  expect(await outcomeOf('Laksa')).toEqual({ printed: true })
  // File names count as numbers: 2 comes before 10, though as text it would come after. The
  // half-written 9 and the empty 11.new are passed over.
  const files = {
    2: JSON.stringify(noted('First')),
    9: '{ "id": "half',
    10: JSON.stringify(noted('Second')),
    '11.new': '',
  }
  for (const [name, text] of Object.entries(files)) writeFileSync(join(folder, name), text)
  startAgain()
  await docket('Third')
  expect(linesOn(kitchen)).toEqual(['Laksa', 'First', 'Second', 'Third'])
})

test('a host that can note nothing prints all the same', async () => {
  const folder = dirname(journal)
  for (const name of ['printed', 'heard-in-kitchen', 'printer-manners.json', 'dockets/1']) {
    // A folder with the name of the file to be written makes the writing fail, also for a user
    // whom no file rights hold back.
    mkdirSync(join(folder, `${name}.new`), { recursive: true })
  }
  startAgain()
  expect([await slip(kitchen, 'Bill'), await docket('Laksa')]).toEqual([{ printed: true }, { printed: true }])
  expect(linesOn(kitchen)).toEqual(['Bill', 'Laksa'])
})

test('of a deleted order prints only what calls off dishes that the kitchen may have read of', async () => {
  // Each dish is asked for twice, and "ordered: 2" below tells the same to a counter that has no
  // number yet.
  const asks = (dish: string) => ({ dishes: [dish], tells: [], units: [2], printId: dish })
  const changes = (dish: string, units: number) => {
    const change = { changes: dish, itr: undefined, counterId: undefined, ordered: 2, units: [units] }
    return docket(`${units} ${dish}`, { ...change, tells: [`${units}`], printId: `${units} ${dish}` })
  }
  await docket('Tea', asks('tea'))
  await kitchen.setFault('off')
  const waiting = [docket('Set', asks('set')), docket('Soup', { ...asks('soup'), isTold: true }), changes('set', -1)]
  await docket('Cake', asks('cake'), { until: 1 })
  expect(await changes('cake', -1)).toMatchObject({ printed: false })
  // Tea is on paper, and soup may be known since its tag says isTold, so calling these off has to
  // be read. The set still waits and the cake was lost: their dockets go, and so do the changes to
  // them.
  printers.dockets.callOff(['o1', 'tea', 'set', 'soup', 'cake'])
  expect(printers.dockets.lost).toEqual([])
  waiting.push(...['tea', 'set', 'soup', 'cake'].map((dish) => changes(dish, -2)), docket('Of guests who stay'))
  await kitchen.setFault('none')
  await Promise.all(waiting)
  // Another till has added to the order without hearing of it, so the order is back.
  await changes('cake', 2)
  expect(linesOn(kitchen)).toEqual(['Tea', '-2 tea', '-2 soup', 'Of guests who stay', '2 cake'])
})

test('a docket that waits is neither struck off nor taken for a bill with its id', async () => {
  await slip(kitchen, 'Bill', 'Laksa')
  await kitchen.setFault('off')
  // The bill was noted as "in passing Laksa", so the docket with the id "Laksa" isn't taken for
  // printed. stateOf() asks the dockets first, or the bill's note would answer for this one.
  const waiting = docket('Laksa')
  printers.dockets.strikeOff('Laksa')
  await kitchen.setFault('none')
  expect(await waiting).toEqual({ printed: true })
  expect(linesOn(kitchen)).toEqual(['Bill', 'Laksa'])
})

test('a bill or a drawer that was held up on its way is not served any more', async () => {
  const late = { id: 'x', address: addressOf(kitchen), bytes: inBase64('Bill'), until: Date.now() - 1 }
  await printers.print(late)
  // print() returns before it notes anything about a slip that is too late, so the host answers as
  // for an id it has never had.
  expect(printers.stateOf('x')).toEqual({ printed: false, trouble: 'host' })
  expect(kitchen.prints).toEqual([])
})

test.each([
  ['none', null],
  ['slow', null],
  ['off', 'away'],
  ['jam', 'fault'],
  ['paper', 'paper'],
  ['cover', 'cover'],
] as const)('a printer with the fault "%s" is asked for its trouble: %s', async (fault, trouble) => {
  // With no slips in the lane the check waits for its own visit to end, so the answer comes from
  // the printer as it is now. Being slow alone is no trouble.
  await kitchen.setFault(fault)
  expect(await printers.troubleAt(addressOf(kitchen))).toBe(trouble)
})

test('a slip that a jam stops is finished after the jam, or thrown away before it is told as unprinted', async () => {
  // Long enough that the jam, set off by the first line, comes before the printer has been given
  // everything.
  const rest = 'and more of it than goes into one portion of a slow printer'
  const jamAfterFirstLine = async (end?: () => void) => {
    await kitchen.setFault('slow')
    onPrint = () => {
      // Puts the empty function back first, so that the lines after this one set off no further
      // jam.
      onPrint = () => {}
      void kitchen.setFault('jam')
      // The jam ends after 100 ms, well within the 400 that a slip is given in trouble, so the
      // same sending is finished.
      if (end) setTimeout(end, 100)
    }
  }
  expect(await slip(kitchen, 'Before')).toEqual({ printed: true })
  await jamAfterFirstLine(() => kitchen.setFault('none'))
  expect(await slip(kitchen, `A docket\n${rest}`)).toEqual({ printed: true })

  // This time nobody clears the jam, so the lane gives the slip up and hangs up on the printer.
  await jamAfterFirstLine()
  expect(await slip(kitchen, `Another docket\n${rest}`)).toEqual({
    printed: false,
    trouble: 'fault',
  })
  await kitchen.setFault('none')
  expect(await slip(kitchen, 'After')).toEqual({ printed: true })
  expect(linesOn(kitchen)).toEqual(['Before', 'A docket', rest, 'Another docket', 'After'])
  // A cut parts the torn docket from the next slip. Its second line is missing above, so what was
  // left of it did not come out later, after it had been told as unprinted.
  expect(kitchen.prints.slice(-2).map(({ kind }) => kind)).toEqual(['cut', 'line'])
})

test('a printer that knows no status requests is believed', async () => {
  const received: Buffer[] = []
  // Takes whatever it is sent and says nothing back.
  const mute = createServer((socket) => socket.on('data', (data) => received.push(data)))
  const port = await freePorts(1)
  await new Promise<void>((resolve) => mute.listen(port, '127.0.0.1', resolve))
  await printers.print({ id: 'x', address: `127.0.0.1:${port}`, bytes: inBase64('Hello') })
  // Silence counts as trouble only for a printer that has answered before, and this one never has.
  expect(await printers.troubleAt(`127.0.0.1:${port}`)).toBe(null)
  mute.close()
  expect(printers.stateOf('x')).toEqual({ printed: true })
  // The slip may stand among the bytes of unanswered questions, so the text is looked for inside
  // all that came.
  expect(Buffer.concat(received).includes('Hello')).toBe(true)
})
