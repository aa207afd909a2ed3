import { expect, it } from 'vitest'
import { personOf } from './people'
import { findMe, openSession } from './sessions'

it('signs a user in to their next company when the first has disabled them', () => {
  const person = personOf('101')!
  person.posts[0]!.userStatus = 0
  expect(findMe(openSession(person))!.tenantId).toBe(person.posts[1]!.tenantId)
})
