import type { Department } from '../staff'
import type { Colleague, DepartmentNode } from '@/api/contacts'
import { getStaffTree, getUserInfo, searchUser } from '@/api/contacts'
import { accIdOf } from '../../chat/accounts'
import { answer, refuse } from '../../core/http'
import { containsText } from '../../core/texts'
import { colleagueOf, departmentsOf, staffOfTenant } from '../staff'

function toColleagues(staff: string[]): Colleague[] {
  return staff
    .flatMap(id => colleagueOf(id) ?? [])
    .map(({ id, name, phone, avatar, gender }) => ({ id, name, phone, avatar, gender, imAccId: accIdOf(id) }))
}

function nodeOf({ id, name, staff }: Department, all: Department[]): DepartmentNode {
  const below = all.filter(({ parentId }) => parentId === id).map(department => nodeOf(department, all))
  return { id, type: 'org', org: { name }, subNodes: [...below, ...toColleagues(staff).map(user => ({ id: user.id, type: 'user' as const, user }))] }
}

answer(getStaffTree, (_, { tenantId }) => {
  const all = departmentsOf(tenantId)
  return nodeOf(all[0] ?? refuse('暂无通讯录'), all)
})

answer(getUserInfo, ({ userId }, { tenantId }) => {
  const department = departmentsOf(tenantId).find(({ staff }) => staff.includes(userId))
  const [card] = toColleagues([userId])
  if (!card || !department)
    refuse('通讯录中没有该员工')
  return { ...card, department: { id: department.id, name: department.name } }
})

answer(searchUser, ({ key }, { tenantId }) => ({
  users: toColleagues(staffOfTenant(tenantId)).filter(({ name, phone }) => [name, phone].some(text => text && containsText(text, key))),
}))
