import type { Me } from '../../account/sessions'
import type { Customer } from '../customers'
import {
  customerGroup,
  customerGroupCount,
  delGroupDetails,
  fetchCheckTempConditionsApi,
  fetchConditionsByClassApi,
  getConsultant,
  getGroupDetails,
  groupConditions,
  saveCustomerGroup,
  saveGroupDetails,
} from '@/api/customer'
import { PinGroupEnum } from '@/utils/labels/customer'
import { personOf } from '../../account/people'
import { answer, newId, refuse } from '../../core/http'
import { conditionClasses, conditionFields, isKnown } from '../customerFields'
import { customersInGroup, groupBookOf, groupNameOf } from '../customerGroups'
import { entranceStoreOf, renameGroup } from '../entrances'

answer(customerGroup, (_, me) => {
  const { places } = groupBookOf(me)
  const named = (ids: string[]) => ids.map(id => ({ id, groupName: groupNameOf(me, id)! }))
  return { pinGroups: named(places.pin), sideGroups: named(places.side), otherGroups: named(places.other) }
})

/** Groups that the request doesn't name keep their places. */
answer(saveCustomerGroup, ({ pinGroupIds, sideGroupIds, otherGroupIds }, me) => {
  const book = groupBookOf(me)
  const named = new Set([...pinGroupIds, ...sideGroupIds, ...otherGroupIds])
  const existing = (ids: string[]) => ids.filter(id => groupNameOf(me, id))
  const unnamed = (ids: string[]) => ids.filter(id => !named.has(id))
  const { pin, side, other } = book.places
  book.places = {
    pin: [...existing(pinGroupIds), ...unnamed(pin)],
    side: [...existing(sideGroupIds), ...unnamed(side)],
    other: [...existing(otherGroupIds), ...unnamed(other)],
  }
  return null
})

answer(customerGroupCount, ({ groupIds, tempCondition }, me) => ({
  groupCounts: Object.fromEntries([...new Set(groupIds)].map(id => [id, customersInGroup(me, id, tempCondition).length])),
}))

answer(groupConditions, () => ({ conditions: conditionFields }))
answer(fetchConditionsByClassApi, (_, me) => {
  const groups = [...PinGroupEnum.filter(({ id }) => id !== '1'), ...groupBookOf(me).custom]
  const field = { filedCode: '_groups', filedName: '客户分组', fieldFormat: 2 as const, values: groups.map(({ id, groupName }) => ({ value: id, name: groupName })) }
  return [{ classId: '0', className: '客户分组', conditions: [field] }, ...conditionClasses]
})
answer(fetchCheckTempConditionsApi, conditions => conditions.every(isKnown))

export function consultantChoices(customers: Customer[]) {
  const ids = new Set(customers.map(({ consultantId }) => consultantId))
  return Array.from(ids, id => ({ id, name: personOf(id)!.name }))
}
answer(getConsultant, (_, me) => consultantChoices(customersInGroup(me)))

answer(saveGroupDetails, ({ id, groupName, rule }, me) => {
  const { custom, places } = groupBookOf(me)
  const old = custom.find(group => group.id === id)
  if (id && !old)
    refuse('分组不存在')
  if (custom.some(group => group !== old && group.groupName === groupName))
    refuse('分组名称已存在')
  const group = { id: old?.id ?? newId(), groupName, conditions: rule.conditions }
  if (old) {
    renameGroup(me, id, old.groupName, groupName)
    custom[custom.indexOf(old)] = group
  }
  else {
    custom.push(group)
    places.side.unshift(group.id)
  }
  return group.id
})

const groupFor = (me: Me, id: string) => groupBookOf(me).custom.find(group => group.id === id) ?? refuse('分组不存在')

answer(getGroupDetails, ({ id }, me) => {
  const { groupName, conditions } = groupFor(me, id)
  return { id, groupName, rule: JSON.stringify({ conditions }) }
})

answer(delGroupDetails, ({ id }, me) => {
  const book = groupBookOf(me)
  book.custom.splice(book.custom.indexOf(groupFor(me, id)), 1)
  for (const place of ['pin', 'side', 'other'] as const)
    book.places[place] = book.places[place].filter(other => other !== id)
  const store = entranceStoreOf(me)
  store.entrances = store.entrances.filter(({ type, bizId }) => type !== 'GROUP' || bizId !== id)
  return null
})
