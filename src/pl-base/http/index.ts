import type { Envelope } from '@/api/endpoint'
import { setSender, succeeded } from '@/api/endpoint'
import { services } from '@/api/services'
import { emit } from '@/kit/events'
import { customerEvents } from '@/utils/eventNames'
import { isRecord } from '@/utils/types'
import { DELETE, FILE, GET, LOGIN_TAG, POST, PUT } from './core'

export const http = { GET, POST, PUT, DELETE, FILE }

/** After this call, every endpoint of `src/api` can be used. */
export function connectApi(): void {
  setSender(async ({ method, url, input, whole, options }) => {
    const { token = true, anywhere, inTurn, login, toast, loading = false, timeout, changesCustomer } = options
    const reply = await http[method]({
      url,
      params: login && isRecord(input) ? { ...input, [LOGIN_TAG]: true } : input ?? {},
      token,
      anywhere,
      inTurn,
      isReject: !whole,
      isShowToast: toast ?? 'error',
      isShowLoading: loading,
      timeout,
      disCache: options.disCache,
    })
    if (changesCustomer && isRecord(input) && succeeded(reply))
      emit(customerEvents.UpdateCustomerList, { id: input[changesCustomer] })
    return reply
  })
}

interface TryOptions { url: string, params?: unknown, prefix?: string, service?: string, header?: Record<string, string> }
interface Tried { error: unknown, data: any, result: Partial<Envelope> }

type Ask = (options: Parameters<typeof GET>[0]) => Promise<Envelope>

function trying(ask: Ask) {
  return async ({ url, params, prefix = services.DEFAULT, service, header }: TryOptions): Promise<Tried> => {
    try {
      const result = await ask({ url: (service || prefix) + url, params, header })
      const data = result.data === undefined ? {} : result.data
      return succeeded(result) ? { error: null, data, result } : { error: data, data: null, result: {} }
    }
    catch (error) {
      return { error, data: null, result: {} }
    }
  }
}

/** The same requests in a form that never rejects: test `error`, then use `data`. */
export const tryFetch = { GET: trying(GET), POST: trying(POST), PUT: trying(PUT), DELETE: trying(DELETE) }
