import type { Me } from '../../account/sessions'
import type { Place, StoredEntrance } from '../entrances'
import type { Condition } from '@/utils/conditions'
import {
  cancelConfigApi,
  clickConfigApi,
  configTempStatusApi,
  editPageConfigApi,
  fetchPageConfigApi,
  fetchPageConfigConfigApi,
  fetchPageConfigGroupSaveApi,
  fetchPageConfigSortApi,
  fetchPageConfigStatusApi,
  fetchPageConfigTopUpDeleteApi,
  fetchPageConfigTopUpSaveApi,
  fetchPageConfigTopUpUpdateApi,
} from '@/api/pageConfig'
import { answer, newId, refuse } from '../../core/http'
import { groupBookOf } from '../customerGroups'
import { entranceStoreOf, entranceTo, groupEntrance, pin, shownEntrance, unpin } from '../entrances'

const entranceFor = (me: Me, id: string): StoredEntrance => entranceStoreOf(me).entrances.find(entrance => entrance.id === id) ?? refuse('该入口不存在')

answer(fetchPageConfigApi, (_, me) => {
  const { entrances, sort } = entranceStoreOf(me)
  const ordered = sort === 2 ? [...entrances].sort((a, b) => b.clicks - a.clicks) : entrances
  const shownAt = (place: Place) => ordered.filter(entrance => entrance.place === place).map(entrance => shownEntrance(entrance, me))
  return { pinTopUps: shownAt('pinTopUps'), sideTopUps: shownAt('sideTopUps'), otherTopUps: shownAt('otherTopUps'), sort }
})

answer(fetchPageConfigConfigApi, ({ pinTopUpIds, sideTopUpIds, otherTopUpIds }, me) => {
  const store = entranceStoreOf(me)
  const moveTo = (place: Place, ids: string[]) => ids.map(id => Object.assign(entranceFor(me, id), { place }))
  const moved = [...moveTo('pinTopUps', pinTopUpIds), ...moveTo('sideTopUps', sideTopUpIds), ...moveTo('otherTopUps', otherTopUpIds)]
  store.entrances = [...moved, ...store.entrances.filter(entrance => !moved.includes(entrance))]
  return null
})

answer(fetchPageConfigSortApi, ({ sort }, me) => {
  entranceStoreOf(me).sort = sort
  return null
})

answer(fetchPageConfigTopUpSaveApi, ({ estateId, topUpId, ...entrance }, me) => {
  pin(me, entrance, topUpId)
  return null
})

answer(fetchPageConfigGroupSaveApi, ({ groupName, rule }, me) => {
  const { custom, places } = groupBookOf(me)
  if (custom.some(group => group.groupName === groupName))
    refuse('分组名称已存在')
  const id = newId()
  custom.push({ id, groupName, conditions: rule.conditions })
  places.side.unshift(id)
  entranceStoreOf(me).entrances.push(groupEntrance(newId(), groupName, id, 2))
  return null
})

answer(editPageConfigApi, ({ appTopUpId, name }, me) => {
  entranceFor(me, appTopUpId).name = name
  return null
})

answer(fetchPageConfigTopUpUpdateApi, ({ id, name, icon, path, params }, me) => {
  Object.assign(entranceFor(me, id), { name, icon, path, params })
  return null
})

answer(cancelConfigApi, ({ appTopUpId }, me) => {
  unpin(entranceFor(me, appTopUpId))
  return null
})

answer(fetchPageConfigTopUpDeleteApi, ({ appTopUpId }, me) => {
  const { entrances } = entranceStoreOf(me)
  entrances.splice(entrances.indexOf(entranceFor(me, appTopUpId)), 1)
  return null
})

answer(fetchPageConfigStatusApi, ({ path }, me) => {
  const entrance = entranceTo(me, path)
  return entrance ? { id: entrance.id, ifHidden: entrance.place !== 'pinTopUps' } : null
})

function serializeConditions(conditions: Condition[]): string {
  return JSON.stringify(conditions.map(({ filedCode, values, otherContent }) => [filedCode, values, otherContent]))
}

/** Whether these conditions can be saved as a new group. They can't if the user already has a group with the same conditions. */
answer(configTempStatusApi, ({ rule }, me) => {
  const newRule = serializeConditions(rule.conditions)
  return rule.conditions.length > 0 && !groupBookOf(me).custom.some(({ conditions }) => serializeConditions(conditions) === newRule)
})

answer(clickConfigApi, ({ appTopUpId }, me) => {
  entranceFor(me, appTopUpId).clicks++
  return null
})
