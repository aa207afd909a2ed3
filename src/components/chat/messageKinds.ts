import type { Message, UserProfile } from '@/api/chat'
import { readJson } from '@/utils/readJson'

export interface Button { text: string, action?: 'open' | 'request', target?: { url?: string, p?: Record<string, unknown> } }

/** What a custom message carries: a card, or a notice that a group was created. */
export interface Card {
  /** 0: an announcement, 1: a warning, 2: information. */
  type: number
  title: string
  body:
    | { type: 0, content: { type: string, url?: string, content?: string }[] }
    | { type: 1, content: { label?: string, value?: string }[] }
  footer: Button[]
  ext: { tenantId?: string, estateId?: string }
  businessID: string
  content: string
}

export const readCard = ({ data }: { data: string }) => readJson<Card>(data)

/** The side on which a message is shown; empty for tips, notices and announcements. */
export function getMsgFlow(message: Message): Message['flow'] | '' {
  if (message.type === 'GroupTipElem' || message.type === 'GroupSystemNoticeElem')
    return ''
  return message.type !== 'CustomElem' || readCard(message.payload).type! > 0 ? message.flow : ''
}

/** Reads a field of a chat account: its id in the staff directory, or its type. Users can write only to accounts of the type "USER". */
export function customField(profile: UserProfile | undefined, name: 'UserId' | 'Type') {
  const field = profile?.profileCustomField?.find(({ key }) => key === `Tag_Profile_Custom_${name}`)
  return field?.value ?? ''
}
