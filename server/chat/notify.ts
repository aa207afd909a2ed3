import type { Person } from '../account/people'
import type { Content } from '@/api/chat'
import { accIdOf, assistants } from './accounts'
import { assistantRoom } from './chat'
import { deliverMessage } from './connections'

/** Sends a message from an assistant to each of these people. */
export function notify(people: Pick<Person, 'id'>[], message: Content, assistant = assistants.reception): void {
  for (const { id } of people)
    deliverMessage(assistantRoom(accIdOf(id), assistant), assistant, message)
}

/** The cards that an assistant has sent to a person, the newest last. */
export function cardsFor(personId: string, assistant = assistants.reception) {
  return assistantRoom(accIdOf(personId), assistant).messages.map(({ payload }) => JSON.parse((payload as { data: string }).data))
}
