import type { Person, Post } from './people'
import { randomBytes } from 'node:crypto'
import { personOf } from './people'

/** A login, with the tenant and project that the user is in. */
export interface Session {
  token: string
  userId: string
  tenantId: string
  estateId: string
  /** The token by which the app signs in to the chat, for as long as the login lasts. */
  chatToken: string
  endListeners: Set<() => void>
}

/** The signed-in user who sends a request. Users who are disabled in their current company have no `tenantId` here, so they can't read its data. */
export interface Me extends Session {
  session: Session
  person: Person
  /** The user's post in the current tenant; absent if the user is disabled there. */
  post?: Post
}

/** Logins are kept in `globalThis`: a change of the back end's code restarts it, and would otherwise sign the developer out. */
const globals = globalThis as { sessions?: Map<string, Session> }
const sessions = globals.sessions ??= new Map<string, Session>()

/** A user can be signed in on this many phones. One more login ends the oldest. */
const MAX_LOGINS = 100
const sessionsOf = (userId: string) => [...sessions.values()].filter(session => session.userId === userId)
const newToken = () => randomBytes(24).toString('hex')

export function openSession(person: Person): string {
  const [oldest, ...others] = sessionsOf(person.id)
  if (oldest && others.length >= MAX_LOGINS - 1)
    closeSession(oldest.token)
  const token = newToken()
  const { posts } = person
  const tenantId = (posts.find(({ userStatus }) => userStatus) ?? posts[0])?.tenantId ?? ''
  sessions.set(token, { token, userId: person.id, tenantId, estateId: '', chatToken: newToken(), endListeners: new Set() })
  return token
}

export function closeSession(token: string): void {
  const session = sessions.get(token)
  sessions.delete(token)
  session?.endListeners.forEach(end => end())
}

/** Ends all logins of a user: after a new password or phone number, and when the account is deleted. */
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
