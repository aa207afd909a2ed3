import type { UserProfile } from '@/api/chat'
import { personOf } from '../account/people'
import { colleagueOf, staffOfTenant } from '../account/staff'

/** Every colleague has a chat account. Assistants write to colleagues, but nobody can write to an assistant. */
export const accIdOf = (personId: string) => `im-${personId}`
export const personIdOf = (accId: string) => accId.startsWith('im-') ? accId.slice(3) : ''

export const assistants = {
  reception: 'bot-reception',
  report: 'bot-report',
}

const assistantProfiles = new Map([
  [assistants.reception, { nick: '接待助手', avatar: '/files/faces/reception.svg' }],
  [assistants.report, { nick: '日报助手', avatar: '/files/faces/report.svg' }],
])

/** The name and the picture come from the person's record, so a change appears in every chat. */
export function profileOf(userID: string): UserProfile | undefined {
  const person = colleagueOf(personIdOf(userID))
  const face = person ? { nick: person.name, avatar: person.avatar?.url ?? '' } : assistantProfiles.get(userID)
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

function worksIn(personId: string, tenantId: string): boolean {
  const hasPost = personOf(personId)?.posts.some(post => post.tenantId === tenantId)
  return hasPost || staffOfTenant(tenantId).includes(personId)
}

/** Whether an account may write to another: only to people in the same company, never to assistants. */
export function areColleagues(me: string, other: string): boolean {
  const [mine, theirs] = [me, other].map(personIdOf) as [string, string]
  return mine !== theirs && Boolean(personOf(mine)?.posts.some(({ tenantId, userStatus }) => userStatus && worksIn(theirs, tenantId)))
}
