import type { Connection } from './connection'
import type { CallIn, CallName, CallOut } from '@/api/chat'
import type { Envelope } from '@/api/endpoint'
import { logFailure } from '../utils/log'

/** The app has one chat client at most. */
let client: Connection | undefined

export const currentClient = () => client

/** Closes the earlier client: two would report everything twice. */
export function setClient(next?: Connection): void {
  client?.close()
  client = next
}

/** Returns the server's answer, also if the server refuses. Rejects without a connection, and returns undefined before `initIm`. */
export async function call<Name extends CallName>(name: Name, input: CallIn<Name>): Promise<Envelope<CallOut<Name>> | undefined> {
  if (client)
    return client.call(name, input)
  logFailure(`chat ${name}`, 'no client')
}
