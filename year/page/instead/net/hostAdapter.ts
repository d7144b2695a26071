import { AxiosError, type AxiosAdapter } from 'axios'
import { AppConstants } from '../../../../src/common/appConstants'
import { hostAdapter as ask } from '../../../../src/net/hostAdapter'
import { machine } from '../../machine'

/** The server hears each question, but not each answer arrives. */
export const hostAdapter: AxiosAdapter = async (request) => {
  const answer = await ask(request)
  if (machine.losesAnswer()) throw new AxiosError(AppConstants.kNetworkError, AxiosError.ERR_NETWORK, request)
  return answer
}
