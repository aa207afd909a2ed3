import type { Person, Post } from './people'
import { randomBytes } from 'node:crypto'
import { personOf } from './people'

/** A login, with the tenant and project that the user is in. */
export interface Session {
  token: string
  userId: string
  tenantId: string
  estateId: string
  /** What the chat is entered with, for as long as the login lasts. */
  chatToken: string
  /** Run when the login ends. */
  ends: Set<() => void>
}

/** Whoever is disabled in the company that they are in is in none, and reads nothing of it. */
export interface Me extends Session {
  session: Session
  person: Person
  /** Their place in the current tenant; none for who is disabled there. */
  post?: Post
}

/** They outlast a change of the back end, which would sign out whoever makes it. */
const kept = globalThis as { sessions?: Map<string, Session> }
const sessions = kept.sessions ??= new Map<string, Session>()

/** On so many phones one can be signed in; the oldest login makes room. */
const MOST_LOGINS = 100
const sessionsOf = (userId: string) => [...sessions.values()].filter(session => session.userId === userId)
const newToken = () => randomBytes(24).toString('hex')

export function openSession(person: Person): string {
  const [oldest, ...others] = sessionsOf(person.id)
  if (oldest && others.length >= MOST_LOGINS - 1)
    closeSession(oldest.token)
  const token = newToken()
  const { posts } = person
  const tenantId = (posts.find(({ userStatus }) => userStatus) ?? posts[0])?.tenantId ?? ''
  sessions.set(token, { token, userId: person.id, tenantId, estateId: '', chatToken: newToken(), ends: new Set() })
  return token
}

export function closeSession(token: string): void {
  const session = sessions.get(token)
  sessions.delete(token)
  session?.ends.forEach(end => end())
}

/** After a new password or phone, and when the account ends, every other login ends too. */
export const closeSessionsOf = (userId: string) => sessionsOf(userId).forEach(({ token }) => closeSession(token))

export const chatSession = (userId: string, chatToken: string) => sessionsOf(userId).find(session => session.chatToken === chatToken)

export function findMe(token: string | string[] | undefined): Me | undefined {
  const session = sessions.get(String(token))
  const person = session && personOf(session.userId)
  if (!session || !person)
    return
  const post = person.posts.find(({ tenantId, userStatus }) => tenantId === session.tenantId && userStatus)
  return { ...session, tenantId: post?.tenantId ?? '', session, person, post }
}
