import type { Step } from './step'

/** Somebody else types their PIN and works on with their own rights. */
export const signIn: Step = (till, chance) => {
  const staff = till.state.realmReducer.restaurantUserList
  if (till.state.dashboard.lockScreenEnabled) till.takeOver(chance.pick(staff).user_id!)
}
