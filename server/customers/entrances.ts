import type { Me } from '../account/sessions'
import type { Entrance, PageConfig } from '@/api/pageConfig'
import { newId } from '../core/http'
import { maySeeCustomer } from './customerAccess'
import { remindersOf, statusOf } from './customerFacts'
import { customersInGroup } from './customerGroups'
import { customerOf } from './customers'

export type Place = keyof Omit<PageConfig, 'sort'>

/** A shortcut of one user in one project. A cancelled shortcut is kept, but hidden. */
export interface StoredEntrance extends Entrance { place: Place, clicks: number }

interface EntranceStore { entrances: StoredEntrance[], sort: number }

export const entranceStores = new Map<string, EntranceStore>()

const groupPage = '/plapp-customer/customer/cusGroup'
export function groupEntrance(id: string, name: string, groupId: string, preset: number): StoredEntrance {
  return {
    id,
    name,
    type: 'GROUP',
    bizId: groupId,
    path: groupPage,
    params: JSON.stringify({ groupId, page: 1, size: 10 }),
    preset,
    source: 'platformGroup',
    place: 'pinTopUps',
    clicks: 0,
  }
}

/** The demo consultant has two shortcuts from the start; other users have none. */
function firstEntrances(me: Me): StoredEntrance[] {
  const customer = customersInGroup(me).find(({ valid, avatar }) => valid && avatar)
  if (me.userId !== '101' || !customer)
    return []
  const path = `/plapp-customer/detail/index?id=${customer.id}&collaborateId=&sourceType=LIST`
  return [
    groupEntrance('801', '关注学区', '904', 2),
    { id: '802', name: customer.name, type: 'CUSTOMER', bizId: customer.id, path, source: 'CUSTOMER', place: 'pinTopUps', clicks: 0 },
  ]
}

export function entranceStoreOf(me: Me): EntranceStore {
  const key = `${me.userId} ${me.estateId}`
  if (!entranceStores.has(key))
    entranceStores.set(key, { entrances: firstEntrances(me), sort: 1 })
  return entranceStores.get(key)!
}

/** A shortcut with its current count. A shortcut to a customer whom the user may no longer see has no count. */
export function shownEntrance({ place, clicks, ...entrance }: StoredEntrance, me: Me): Entrance {
  if (entrance.type === 'GROUP')
    return { ...entrance, count: customersInGroup(me, entrance.bizId).length }
  const customer = entrance.type === 'CUSTOMER' ? customerOf(entrance.bizId!) : undefined
  if (!customer || !maySeeCustomer(me, customer))
    return entrance
  return {
    ...entrance,
    name: customer.name,
    icon: customer.avatar?.url,
    count: remindersOf(customer, me).length,
    dynamic: statusOf(customer) === 'IN_SERVICE',
  }
}

/** The address of a customer's page depends on the page from which it was opened, so only the customer's id counts. */
function targetOf(path: string): string {
  const [page, query] = path.split('?')
  const id = page === '/plapp-customer/detail/index' && new URLSearchParams(query).get('id')
  return id ? `${page} ${id}` : path
}
const isTo = (path: string) => (entrance: StoredEntrance) => targetOf(entrance.path) === targetOf(path)

export const entranceTo = (me: Me, path: string) => entranceStoreOf(me).entrances.find(isTo(path))

/** Called when a group is renamed. Its shortcut gets the new name, too, unless the user has given the shortcut another name. */
export function renameGroup(me: Me, groupId: string, before: string, now: string): void {
  const entrance = entranceStoreOf(me).entrances.find(({ type, bizId }) => type === 'GROUP' && bizId === groupId)
  if (entrance?.name === before)
    entrance.name = now
}

/** Adds a shortcut, or shows an earlier one again. The earlier one stays as it was; only a group's shortcut gets the new name. */
export function pin(me: Me, newEntrance: Omit<Entrance, 'id'>, topUpId?: string): void {
  const { entrances } = entranceStoreOf(me)
  const isWanted = (entrance: StoredEntrance) =>
    entrance.type === newEntrance.type && entrance.bizId === newEntrance.bizId && isTo(newEntrance.path)(entrance)
  const old = entrances.find(entrance => entrance.id === topUpId || isWanted(entrance))
  if (old)
    Object.assign(old, { place: 'pinTopUps' }, newEntrance.type === 'GROUP' && { name: newEntrance.name })
  else
    entrances.push({ ...newEntrance, id: newId(), place: 'pinTopUps', clicks: 0 })
}

export const unpin = (entrance: StoredEntrance) => void (entrance.place = 'otherTopUps')
