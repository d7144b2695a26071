import type { CartItem, Order } from '../../database/schema'
import { string } from '../../i18n'
import { after } from '../../platform/timers'
import { showToast } from '../../platform/toast'
import { showPaymentScreen } from '../../shared/openPaymentScreen'
import { hasTables } from '../../shared/tables'
import { withPermission } from '../../shared/withPermission'
import { ActionCreators, ActionTypes, type AppStore } from '../../store'
import { placeOrder } from '../../store/commands'
import { setPopupVisible } from '../../store/popup'
import { selectOrderType } from '../../store/selectors/prices'
import { openQuestion, selectParticulars, type Answers, type Question } from './particulars'

/**
 * The way of a cart to the kitchen:
 *
 *     building → asking → creating → leaving → gone
 *
 * While asking, each answer leads on; a question that is closed unanswered leads nowhere, and the cart can be changed
 * as before. Creating includes the wait for the bill: it ends when the order and its bill are in the store, or back at
 * building when they can't be stored.
 */
export type Step = 'building' | 'asking' | 'creating' | 'leaving' | 'gone'

export interface Taking {
  step: Step
  /** The popup that asks for the guest count or the customer; the table's has its flag in the store. */
  question: Exclude<Question, 'table'> | null
  /** Only what staff have entered on this screen. */
  entered: Partial<Answers>
  /** The cart's lines by weight whose weight staff have typed or passed over: they type those of the others next. */
  weighed: readonly CartItem['cart_item_id'][]
  /** The line whose count staff have typed last. A weight is done once they leave its field. */
  typed: CartItem['cart_item_id']
  /** Counts the weights that were asked for again: each opens its field anew, and closes any other. */
  askedAgain: number
}

/** Milliseconds in which staff see that the order has gone out. */
const waitBeforeLeaving = 2000

/** One showing of the order-taking screen: what staff enter about the order, and its one creation. */
export class OrderTaking {
  state: Taking = { step: 'building', question: null, entered: {}, weighed: [], typed: null, askedAgain: 0 }
  private isSettle = false
  private isPaymentShown = false
  private stopTimer?: () => void
  private readonly listeners = new Set<() => void>()

  /** `addItemOrderInfo` is the running order that gets the cart as a further round. */
  constructor(
    private readonly store: AppStore,
    readonly leave: () => void,
    readonly addItemOrderInfo?: Order,
  ) {}

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener)
    return () => void this.listeners.delete(listener)
  }

  get isAddItemFlow(): boolean {
    return this.addItemOrderInfo !== undefined
  }

  get particulars(): Answers {
    return selectParticulars(this.store.getState(), this.addItemOrderInfo, this.state.entered)
  }

  enter(particulars: Partial<Answers>): void {
    this.set({ entered: { ...this.state.entered, ...particulars } })
  }

  /** With what had been entered when the cart lost its screen. */
  goOn({ entered, weighed, typed }: Pick<Taking, 'entered' | 'weighed' | 'typed'>): void {
    this.set({ entered, weighed: [...weighed, typed] })
  }

  typeWeight(typed: Taking['typed']): void {
    this.set({ typed })
  }

  /** Nobody has typed its weight yet, and its dish was tapped again. */
  weigh({ cart_item_id }: CartItem): void {
    const { weighed, askedAgain } = this.state
    this.set({ weighed: weighed.filter((id) => id !== cart_item_id), askedAgain: askedAgain + 1 })
  }

  endWeighing(lines: readonly CartItem[]): void {
    if (lines.length) this.set({ weighed: [...this.state.weighed, ...lines.map(({ cart_item_id }) => cart_item_id)] })
  }

  /** Staff want to change something: its answer starts no order. */
  edit(question: Question): void {
    if (!this.isOpen) return
    const ask = () => this.ask(question, 'building')
    // Another table for a running order moves its guests.
    if (question === 'table' && this.particulars.table && this.isAddItemFlow) {
      withPermission(this.store, 'TABLE_TRANSFER', ask)
    } else ask()
  }

  closeQuestion(): void {
    this.set({ question: null })
  }

  createOrder(): void {
    if (!this.isOpen) return
    this.aimAtPayment(false)
    this.createOrderHandler()
  }

  /** The right to settle is asked for before anything is created. */
  settle(): void {
    if (!this.isOpen) return
    this.aimAtPayment(true)
    if (this.hasDishes()) withPermission(this.store, 'CAN_SETTLE_OR_MERGE_BILL', this.createOrderHandler)
  }

  /**
   * Asks what is still open, one question a call. With nothing left to ask the order is made at once: the next thing that
   * staff do may be to lock their phone, and then nothing runs on it until they wake it up.
   */
  readonly createOrderHandler = (): void => {
    if (!this.isOpen || !this.hasDishes()) return
    const state = this.store.getState()
    const { restaurantDetail, restTableObject } = state.realmReducer
    const canChooseTable = hasTables(restTableObject)
    const question = openQuestion(this.particulars, selectOrderType(state), restaurantDetail?.settings, canChooseTable)
    if (question) return this.ask(question, 'asking')
    this.store.dispatch(ActionCreators.setSettleOrderID(''))
    void this.create()
  }

  /** The screen has gone. An order that is being made goes through. */
  close(): void {
    this.stopTimer?.()
    this.set({ step: 'gone' })
    if (!this.isPaymentShown) this.aimAtPayment(false)
  }

  private async create(): Promise<void> {
    this.set({ step: 'creating' })
    const isStored = await placeOrder(this.store.dispatch, { ...this.particulars, addTo: this.addItemOrderInfo })
    if (this.state.step === 'gone') return
    if (!isStored) return this.set({ step: 'building' })
    this.set({ step: 'leaving' })
    const orderIds = [this.store.getState().realmReducer.settleOrderID]
    this.isPaymentShown = this.isSettle && showPaymentScreen(this.store, { orderIds })
    if (this.isPaymentShown) this.leave()
    else this.stopTimer = after(waitBeforeLeaving, this.leave)
  }

  private get isOpen(): boolean {
    return !isUnderWay(this.state)
  }

  private hasDishes(): boolean {
    const hasDishes = Boolean(this.store.getState().cartReducer.currentCart?.cart_items.length)
    if (!hasDishes) showToast(string('noItemsInCart'))
    return hasDishes
  }

  private aimAtPayment(isSettle: boolean): void {
    this.isSettle = isSettle
    this.store.dispatch({ type: ActionTypes.IS_ORDER_UNDER_PAYMENT_PROCESS, payload: isSettle })
  }

  private ask(question: Question, step: Step): void {
    this.set({ step, question: question === 'table' ? null : question })
    if (question === 'table') this.store.dispatch(setPopupVisible('tableSelectionModalVisible', true))
  }

  private set(change: Partial<Taking>): void {
    this.state = { ...this.state, ...change }
    for (const listener of this.listeners) listener()
  }
}

/** From here on nothing on the screen can be changed or pressed a second time. */
export const isUnderWay = ({ step }: Taking): boolean => step !== 'building' && step !== 'asking'
