import type { Person, Post } from './people'
import { randomBytes } from 'node:crypto'
import { personOf } from './people'

/** A login, with the tenant and project that the user is in. */
export interface Session { token: string, userId: string, tenantId: string, estateId: string }

export interface Me extends Session {
  session: Session
  person: Person
  /** Their place in the current tenant. */
  post?: Post
}

const sessions = new Map<string, Session>()

export function openSession(person: Person): string {
  const token = randomBytes(24).toString('hex')
  const tenantId = person.posts[0]?.tenantId ?? ''
  sessions.set(token, { token, userId: person.id, tenantId, estateId: '' })
  return token
}

export const closeSession = (token: string) => sessions.delete(token)

/** After a new password or phone, and when the account ends, every other login ends too. */
export function closeSessionsOf(userId: string): void {
  for (const { token, userId: owner } of sessions.values()) {
    if (owner === userId)
      sessions.delete(token)
  }
}

export function findMe(token: string | string[] | undefined): Me | undefined {
  const session = sessions.get(String(token))
  const person = session && personOf(session.userId)
  return person && { ...session, session, person, post: person.posts.find(({ tenantId }) => tenantId === session.tenantId) }
}
