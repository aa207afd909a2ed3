import type { UserPick } from '@/api/recording'

const tagOf = ({ userName }: UserPick) => `@${userName}`

/** Puts the names of the chosen colleagues before the text. Removes the last character of the text: the "@" that opened the list, or the space that a reply adds. */
export const insertMentions = (text: string, users: UserPick[]) => users.map(user => `${tagOf(user)} `).join('') + text.slice(0, -1)

/** All mentioned colleagues, earlier and new ones. Colleagues whose names were deleted from the text are dropped: otherwise a new mention of the same name would include them. */
export function addMentioned(text: string, before: UserPick[], users: UserPick[]): UserPick[] {
  const ids = users.map(({ userId }) => userId)
  return [...before.filter(user => text.includes(tagOf(user)) && !ids.includes(user.userId)), ...users]
}

/** If the user deletes the space after a name at the end of the text, the whole name is deleted. */
export function removeBrokenMention(before: string, now: string, users: UserPick[]): string {
  const tag = now.slice(now.lastIndexOf('@'))
  return before === `${now} ` && users.some(user => tagOf(user) === tag) ? now.slice(0, -tag.length) : now
}

/** Separates the mentioned names from the text. Long names are removed first, since they may begin with a shorter name. Colleagues of the same name are all mentioned. */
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
