import { expect, it } from 'vitest'
import { personOf } from './people'
import { findMe, openSession } from './sessions'

it('lets whoever was disabled in one company into the next', () => {
  const person = personOf('101')!
  person.posts[0]!.userStatus = 0
  expect(findMe(openSession(person))!.tenantId).toBe(person.posts[1]!.tenantId)
})
