import * as bills from './bills'
import * as cash from './cash'
import * as endings from './endings'
import * as kitchen from './kitchen'
import * as orders from './orders'
import * as payments from './payments'
import * as staff from './staff'

/** All that staff do, by area. */
export const steps = { orders, kitchen, payments, bills, cash, endings, staff }
