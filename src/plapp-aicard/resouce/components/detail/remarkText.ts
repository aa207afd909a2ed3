import type { UserPick } from '@/api/recording'

const tagOf = ({ userName }: UserPick) => `@${userName}`

/** Those just chosen stand before the text; the character that asked for them goes. */
export const mention = (text: string, users: UserPick[]) => users.map(user => `${tagOf(user)} `).join('') + text.slice(0, -1)

/** Those who were chosen so far, and now. Whose name was deleted again must not come back with a namesake. */
export function addMentioned(text: string, before: UserPick[], users: UserPick[]): UserPick[] {
  const ids = users.map(({ userId }) => userId)
  return [...before.filter(user => text.includes(tagOf(user)) && !ids.includes(user.userId)), ...users]
}

/** Whoever deletes the blank after a name at the end deletes the name. */
export function afterDeleting(before: string, now: string, users: UserPick[]): string {
  const tag = now.slice(now.lastIndexOf('@'))
  return before === `${now} ` && users.some(user => tagOf(user) === tag) ? now.slice(0, -tag.length) : now
}

/** Takes the names out of the text: the longest first, since one may begin with another; namesakes go together. */
export function readMentions(text: string, users: UserPick[]): { toUserId: string, text: string } {
  const ids: string[] = []
  let rest = text
  for (const tag of [...new Set(users.map(tagOf))].sort((a, b) => b.length - a.length)) {
    const pieces = rest.split(tag)
    if (pieces.length > 1)
      ids.push(...users.filter(user => tagOf(user) === tag).map(({ userId }) => userId))
    rest = pieces.join('')
  }
  return { toUserId: ids.join(','), text: rest.trim() }
}
