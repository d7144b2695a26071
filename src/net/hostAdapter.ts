import axios, { AxiosError, type AxiosAdapter } from 'axios'
import { AppConstants, requestTimeout } from '../common/appConstants'
import { deviceKey } from '../platform/deviceKey'
import { lineIsOpen, throughHost } from '../platform/host'

const send = axios.getAdapter(['xhr', 'http'])

/** Sends through the device host, while the request keeps its own address for repetitions and reports. */
export const hostAdapter: AxiosAdapter = async (request) => {
  const isAway = () => new AxiosError(AppConstants.kNetworkError, AxiosError.ERR_NETWORK, request)
  // Reports have no limit, which is 0 here.
  if (!(await lineIsOpen(request.timeout || requestTimeout))) throw isAway()
  try {
    const headers = request.headers.concat(deviceKey.asHeader())
    const reply = await send({ ...request, headers, url: throughHost(request.url ?? '') })
    return { ...reply, config: request }
  } catch (cause) {
    const failure = cause as AxiosError
    // The host answers for a service that it can't reach; to callers that is a missing network like any other.
    if (failure.response?.headers['x-service-unreachable']) throw isAway()
    failure.config = request
    throw failure
  }
}
