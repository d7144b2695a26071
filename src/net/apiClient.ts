import axios, { type InternalAxiosRequestConfig } from 'axios'
import axiosRetry from 'axios-retry'
import { JITSU_EVENTS, jitsuEvent } from '../analytics'
import { requestTimeout } from '../common/appConstants'
import type { Language } from '../i18n'
import { reportFailure } from '../platform/reportFailure'
import { readCountryLng, storedSession } from '../store/session'
import { hostAdapter } from './hostAdapter'

/** The one HTTP client to the restaurant's servers: it signs requests with the session and repeats what it may. */
export const apiClient = axios.create({
  timeout: requestTimeout,
  headers: { Accept: 'application/json' },
  adapter: hostAdapter,
})

apiClient.interceptors.request.use(async (request) => {
  try {
    await addSessionHeaders(request)
  } catch (cause) {
    // The text that can't be read holds the token, and a parser's message quotes from it.
    const message = `The stored session can't be read (${cause instanceof Error ? cause.name : typeof cause})`
    reportFailure('A request goes without its session', new Error(message))
    jitsuEvent(JITSU_EVENTS.API_ERROR, { error: JSON.stringify({ message }) })
  }
  return request
})

const localeOf: Record<Language, string> = { en: 'en-US', id: 'id-ID' }

async function addSessionHeaders({ headers }: InternalAxiosRequestConfig): Promise<void> {
  const session = await storedSession.read()
  const token = session && JSON.parse(session).loggedInToken
  const { country, language } = await readCountryLng()
  headers.set('accept-language', localeOf[language])
  headers.set('country-code', country)
  if (token) headers.set('Authorization', `Bearer ${token}`)
}

axiosRetry(apiClient, {
  retries: 3,
  retryDelay: (repetition) => repetition * 1000,
  shouldResetTimeout: true,
  retryCondition: ({ config, response }) => isRepeatable(config?.method) && (!response || response.status >= 500),
})

/** A POST or PATCH may have arrived although no answer came back: repeating it could take a payment twice. */
const isRepeatable = (method = 'get') => ['get', 'put'].includes(method.toLowerCase())
