import type { NavPlace, NavRights } from './navMenus'
import { expect, it } from 'vitest'
import { arrangeNav } from './navMenus'

const none: NavRights = { hasModel: true, isConsultant: false, isManager: false, hasSop: false, hasSisterApp: false }
const split = (places: NavPlace[]) => [false, true].map(hidden => places.filter(place => place.hidden === hidden).map(({ type }) => type).join(' '))

it.each<[string, Partial<NavRights>, string, string]>([
  ['a user without special rights', {}, 'portrait lyrics remark plate bind', 'check visiting'],
  ['a user who leads receptions', { hasSop: true }, 'portrait lyrics reception-pro remark plate', 'bind check visiting'],
  ['a consultant with the sister app', { isConsultant: true, hasSisterApp: true }, 'portrait lyrics corvane-follow-up corvane-edit remark', 'plate bind check visiting'],
  ['a project without the model', { hasModel: false }, 'portrait remark plate bind check', 'visiting'],
])('arranges the bar for %s', (_, rights, bar, more) => {
  expect(split(arrangeNav(undefined, { ...none, ...rights }))).toEqual([bar, more])
})

it('keeps the user\'s order, and shows at most five entries on the bar', () => {
  const stored = ['visiting', 'check', 'bind', 'plate', 'remark', 'portrait'].map(type => ({ type }) as NavPlace)
  expect(split(arrangeNav(stored, { ...none, hasModel: false }))).toEqual(['visiting check bind plate remark', 'portrait'])
  expect(split(arrangeNav(stored, none)), 'once the project has the model').toEqual(['visiting lyrics check bind plate', 'remark portrait'])
})
