import type { Customer } from './customers'
import type { Me } from './sessions'
import type { Condition, Conditions } from '@/utils/conditions'
import { DAY, fromDate, startOfDay } from '@/utils/date'
import { PinGroupEnum } from '@/utils/labels/customer'
import { latestEvent, remindersOf, shares } from './customerFacts'
import { meetsAll } from './customerFields'
import { customers } from './customers'
import { rightsOf } from './people'

/** A group that somebody made: its customers are those who meet the conditions. */
export interface CustomGroup { id: string, groupName: string, conditions: Condition[] }

type Place = 'pin' | 'side' | 'other'

/** A user's groups in one project, and where they stand. */
export interface GroupBook { custom: CustomGroup[], places: Record<Place, string[]> }

export const books = new Map<string, GroupBook>()

const since = (days: number) => [fromDate(startOfDay() - days * DAY, 'yyyy-MM-dd hh:mm:ss'), fromDate(startOfDay() + DAY - 1000, 'yyyy-MM-dd hh:mm:ss')]
const condition = (filedCode: string, filed: string, fieldFormat: Condition['fieldFormat'], values: Condition['values']): Condition => ({ filedCode, filed, fieldFormat, values })

function firstGroups(): CustomGroup[] {
  return [
    { id: '901', groupName: '高意向待签约', conditions: [condition('intent_level', '人工评级', 2, ['A', 'B']), condition('deal_status', '成交状态', 1, ['1'])] },
    { id: '902', groupName: '近一周动态', conditions: [condition('last_event_time', '最近动态时间', 5, since(6))] },
    { id: '903', groupName: '改善四房', conditions: [condition('tag_purpose', '购房目的', 2, ['改善']), condition('tag_rooms', '意向户型', 2, ['四房'])] },
    { id: '904', groupName: '关注学区', conditions: [condition('tag_concerns', '客户关注点', 2, ['学区'])] },
  ]
}

export function groupBookOf({ userId, estateId }: Me): GroupBook {
  const key = `${userId} ${estateId}`
  if (!books.has(key))
    books.set(key, { custom: firstGroups(), places: { pin: ['1', '2', '3', '901', '902', '5', '6', '4'], side: ['904'], other: ['903'] } })
  return books.get(key)!
}

const isManager = ({ post, estateId }: Me) => rightsOf([post?.tenantRole, post?.estates.find(estate => estate.estateId === estateId)?.role]).includes('*')
export const mayEdit = (me: Me, { consultantId }: Customer) => isManager(me) || consultantId === me.userId
export const isSharedWith = (me: Me, { id }: Customer) => Boolean(shares.get(id)?.has(me.userId))

/** Consultants see their own customers, managers all of the project. */
const bookOf = (me: Me) => customers.filter(customer => customer.estateId === me.estateId && mayEdit(me, customer))
export const maySee = (me: Me, customer: Customer) => customer.estateId === me.estateId && (mayEdit(me, customer) || isSharedWith(me, customer))

const fixed: Record<string, (customer: Customer, me: Me) => boolean> = {
  1: () => true,
  2: customer => remindersOf(customer).length > 0,
  3: ({ followers }, { userId }) => followers.includes(userId),
  4: ({ valid }) => !valid,
  5: ({ id, consultantId }, { userId }) => consultantId === userId && shares.has(id),
}

/** Every list and every count of the customer book: the newest event first. */
export function customersIn(me: Me, groupId = '1', filter?: Partial<Conditions>): Customer[] {
  const found = () => {
    if (groupId === '6')
      return customers.filter(customer => customer.estateId === me.estateId && isSharedWith(me, customer))
    if (groupId === '0')
      return inAll(me, filter)
    const conditions = groupBookOf(me).custom.find(({ id }) => id === groupId)?.conditions
    return bookOf(me).filter(customer => conditions ? meetsAll(customer, conditions) : fixed[groupId]?.(customer, me))
  }
  return found().sort((a, b) => latestEvent(b)! - latestEvent(a)!)
}

/** The temporary group: in any of the groups, and meeting all conditions. */
function inAll(me: Me, { groupIds = [], conditions }: Partial<Conditions> = {}): Customer[] {
  const groups = groupIds.filter(id => id !== '0')
  const within = groups.length ? new Set(groups.flatMap(id => customersIn(me, id))) : bookOf(me)
  return [...within].filter(customer => meetsAll(customer, conditions))
}

export const groupNameOf = (me: Me, id: string) => [...PinGroupEnum, ...groupBookOf(me).custom].find(group => group.id === id)?.groupName
