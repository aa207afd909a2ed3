import type { Envelope } from '@/api/endpoint'

class Refusal extends Error {
  constructor(message: string, readonly code: string | number) {
    super(message)
  }
}

/** Ends the request with an error. The app shows the message to the user. */
export function refuse(message: string, code: string | number = '1'): never {
  throw new Refusal(message, code)
}

/** What the server answers after an error. Refusals are expected; all other errors are logged. */
export function toErrorEnvelope(requestName: string, error: unknown): Envelope {
  if (error instanceof Refusal)
    return { code: error.code, msg: error.message, data: null }
  console.error(requestName, error)
  return { code: '500', msg: '服务器开小差了', data: null }
}
