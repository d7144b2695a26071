import { defineSlice } from './defineSlice'

/** The request to write the edited guests of the selected order and its bill. */
export const init = defineSlice(() => ({ initiateUpdateGuests: false }), {
  INIT_UPDATE_GUESTS: { payload: 'initiateUpdateGuests' },
})
