import type { Content, Message } from '@/api/chat'
import type { LocalFile } from '@/kit/files'
import { reactive, shallowReactive } from 'vue'
import { createEventHook } from '@/kit/events'
import { toFile } from '@/kit/files'
import { logFailure } from '../utils/log'
import { getImInfo } from '../utils/storage'
import * as store from './outboxStore'

/** The user's messages that the server has not received yet. They stay here until it has, also after a restart of the app. */
const outbox = shallowReactive(new Map<string, { message: Message, file?: LocalFile }>())

const delivered = createEventHook<[Message]>()
/** Called when the server has received a message, and the message has left the outbox. */
export const onDelivered = delivered.on

const report = (error: unknown) => logFailure('outbox', error)

async function keep({ message, file }: { message: Message, file?: LocalFile }): Promise<void> {
  await store.keep({ message: JSON.parse(JSON.stringify(message)), file: await file?.slice(0, file.size) })
  // The message may have arrived on the server before its copy was stored.
  if (!outbox.has(message.ID))
    await store.drop(message.ID)
}

export function addToOutbox(newMessage: Message, file?: LocalFile): Message {
  const message = reactive(newMessage)
  outbox.set(message.ID, { message, file })
  keep({ message, file }).catch(report)
  return message
}

/** The payload of a message, with the new address of its file. */
function withFileUrl({ type, payload }: Content, url: string): Content['payload'] {
  return type === 'ImageElem' ? { imageInfoArray: payload.imageInfoArray.map(picture => ({ ...picture, url })) } : { ...payload, url }
}

export const isUnsent = ({ ID }: Message) => outbox.has(ID)

/** The file that must still be uploaded for a message. */
export const fileOf = ({ ID }: Message) => outbox.get(ID)?.file

export function markFileUploaded(message: Message, url: string): void {
  message.payload = withFileUrl(message, url)
  fileOf(message)?.remove()
  outbox.set(message.ID, { message })
  keep({ message }).catch(report)
}

/** Removes a message that the server has received. False if it was not in the outbox. */
export function removeFromOutbox(sent: Message): boolean {
  const entry = outbox.get(sent.ID)
  if (!entry)
    return false
  outbox.delete(sent.ID)
  store.drop(sent.ID).catch(report)
  delivered.run(Object.assign(entry.message, sent))
  return true
}

/** In the order in which they were written. */
export function unsentIn(conversationID: string) {
  return [...outbox.values()]
    .map(({ message }) => message)
    .filter(message => message.conversationID === conversationID && message.from === getImInfo().accId)
}

/** Reads the messages that were not sent before the app ended. They show as failed, and the user can send them again. */
async function restore(): Promise<void> {
  for (const { message, file: blob } of await store.readAll()) {
    const file = blob && toFile(blob, message.ID)
    if (file)
      message.payload = withFileUrl(message, file.url)
    outbox.set(message.ID, { message: reactive({ ...message, status: 'fail' }), file })
  }
}
restore().catch(report)
