import * as bills from './bills'
import * as cash from './cash'
import * as endings from './endings'
import * as kitchen from './kitchen'
import * as online from './online'
import * as orders from './orders'
import * as payments from './payments'
import * as staff from './staff'

/** All that staff do, by area. */
export const steps = { orders, kitchen, payments, online, bills, cash, endings, staff }
