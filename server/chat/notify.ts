import type { Person } from '../world/people'
import type { Content } from '@/api/chat'
import { accIdOf, assistants } from '../world/accounts'
import { roomOf } from '../world/chat'
import { post } from './lines'

/** The reception assistant writes to each of them. */
export function notify(people: Pick<Person, 'id'>[], message: Content): void {
  for (const { id } of people)
    post(roomOf(accIdOf(id), assistants.reception), assistants.reception, message)
}
