import type { StaffTree } from '../contacts/useStaffTree'
import type { Colleague, DepartmentNode, StaffNode } from '@/api/contacts'
import { expect, it, vi } from 'vitest'
import { personNode } from '../contacts/staffTree'
import { useStaffChoice } from './useStaffChoice'

vi.mock('@/pl-base/utils/storage', () => ({ getUserInfoSync: () => ({ id: 'me' }) }))

const person = (id: string, more: Partial<Colleague> = {}) => personNode({ id, name: id, imAccId: `im-${id}`, ...more })
const department = (id: string, subNodes: StaffNode[]): DepartmentNode => ({ id, type: 'org', org: { name: id }, subNodes })

const [me, zhou, xu, shen] = ['me', 'zhou', 'xu', 'shen'].map(id => person(id)) as [StaffNode, StaffNode, StaffNode, StaffNode]
const team = department('team', [me, zhou, department('inner', [xu]), person('without account', { imAccId: '' })])
const tree = { root: department('company', [team, shen]) } as StaffTree

it('lists each chosen person once, even if their department is chosen too', () => {
  const choice = useStaffChoice(tree)
  ;[shen, team, zhou].forEach(choice.toggleNode)
  expect(choice.chosenNodes).toEqual([shen, team, zhou])
  expect(choice.newMembers.map(({ name }) => name)).toEqual(['shen', 'zhou', 'xu'])
  choice.toggleNode(team)
  expect(choice.newMembers.map(({ name }) => name)).toEqual(['shen', 'zhou'])
})

it('shows current members as checked and locked, and does not add them again', () => {
  const choice = useStaffChoice(tree)
  choice.members = new Set(['im-me', 'im-zhou'])
  expect([me, zhou, xu].map(who => [choice.isChecked(who), choice.isDisabled(who)])).toEqual([[true, true], [true, true], [false, false]])
  choice.toggleNode(team)
  expect(choice.chosenNodes).toEqual([zhou, team])
  expect(choice.newMembers.map(({ name }) => name)).toEqual(['xu'])
})
