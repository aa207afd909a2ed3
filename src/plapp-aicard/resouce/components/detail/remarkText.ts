import type { UserPick } from '@/api/recording'

const tagOf = ({ userName }: UserPick) => `@${userName}`

/** Puts the names of the chosen colleagues before the text, and removes its last character: the "@" that opened the list, or the blank that a reply adds. */
export const insertMentions = (text: string, users: UserPick[]) => users.map(user => `${tagOf(user)} `).join('') + text.slice(0, -1)

/** Everybody who is mentioned, earlier and now. A colleague whose name was deleted from the text is dropped: otherwise a namesake who is chosen later would bring them back. */
export function addMentioned(text: string, before: UserPick[], users: UserPick[]): UserPick[] {
  const ids = users.map(({ userId }) => userId)
  return [...before.filter(user => text.includes(tagOf(user)) && !ids.includes(user.userId)), ...users]
}

/** Whoever deletes the blank after a name at the end deletes the name. */
export function removeBrokenMention(before: string, now: string, users: UserPick[]): string {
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
