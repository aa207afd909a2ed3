import type { UserProfile } from '@/api/chat'
import { createHmac, randomBytes } from 'node:crypto'
import { colleagueOf } from './staff'

/** Every colleague has a chat account; assistants write to them and cannot be written to. */
export const accIdOf = (personId: string) => `im-${personId}`

export const assistants = {
  reception: 'bot-reception',
  report: 'bot-report',
}

const faces: Record<string, { nick: string, avatar: string }> = {
  [assistants.reception]: { nick: '接待助手', avatar: '/files/faces/reception.svg' },
  [assistants.report]: { nick: '日报助手', avatar: '/files/faces/report.svg' },
}

/** Names and faces are those of the person, so a change shows in every chat. */
export function profileOf(userID: string): UserProfile | undefined {
  const person = colleagueOf(userID.replace('im-', ''))
  const face = person ? { nick: person.name, avatar: person.avatar?.url ?? '' } : faces[userID]
  return face && {
    userID,
    ...face,
    profileCustomField: [
      { key: 'Tag_Profile_Custom_UserId', value: person?.id ?? '' },
      { key: 'Tag_Profile_Custom_Type', value: person ? 'USER' : 'ASSISTANT' },
    ],
  }
}

export const CHAT_APP = 'sonvera-local'
const key = randomBytes(32)

/** What an account signs in to the chat with; the login info hands it out. */
export const signatureOf = (userID: string) => createHmac('sha256', key).update(userID).digest('hex')
