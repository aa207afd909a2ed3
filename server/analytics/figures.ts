import type { Me } from '../account/sessions'
import type { Filter } from '../customers/customerGroups'
import type { Customer } from '../customers/customers'
import type { Visit } from '../visits/visits'
import type { CardConfig, CustomerFilter } from '@/api/analytics'
import type { Condition } from '@/utils/conditions'
import { isPeriod, periodCondition } from '@/utils/conditions'
import { toTime } from '@/utils/date'
import { readJson } from '@/utils/msg'
import { teams } from '../account/organization'
import { people } from '../account/people'
import { filterCustomers } from '../customers/customerGroups'
import { customerOf } from '../customers/customers'
import { visits } from '../visits/visits'

export interface FiguresQuery {
  startTime?: string
  endTime?: string
  /** A card's settings as JSON text. Only visits of the stages that they name count. */
  config?: string
  customerParam?: CustomerFilter | null
  /** The user who asks. With it, only customers count whom this user's customer book lists under the filter; without it, the whole project counts. */
  me?: Me
  dateType?: string
  /** A further condition that visits must meet to count. */
  isCounted?: (visit: Visit) => boolean
}

export const settings = ({ config = '' }: FiguresQuery) => readJson<CardConfig>(config)

/** The visits that a figure counts, with the customers of those that are no special ones; `by` splits them by a key, a team, a consultant or a period. */
export interface Figures {
  visits: Visit[]
  customers: Customer[]
  by: <Key>(keyOf: (visit: Visit) => Key) => Map<Key, Figures>
}

export type Stage = 'first' | 'second' | 'third_more'

export function groupBy<Item, Key>(list: Item[], keyOf: (item: Item) => Key): Map<Key, Item[]> {
  const groups = new Map<Key, Item[]>()
  for (const item of list) {
    const key = keyOf(item)
    if (groups.has(key))
      groups.get(key)!.push(item)
    else
      groups.set(key, [item])
  }
  return groups
}

// ── What visits are grouped by ──────────────────────────────────────────────

export const stageOf = ({ order }: Visit): Stage => order === 1 ? 'first' : order === 2 ? 'second' : 'third_more'
export const consultantOf = ({ userId }: Visit) => userId
export function teamOf({ userId, estateId }: Pick<Visit, 'userId' | 'estateId'>) {
  const posts = people.find(({ id }) => id === userId)?.posts ?? []
  const teamId = posts.flatMap(({ estates }) => estates).find(estate => estate.estateId === estateId)?.teamId
  return teams.find(({ id }) => id === teamId)
}

// ── Which of them count ─────────────────────────────────────────────────────

/** The customers whom the customer book would list under the same filter. The period of the request stands in place of a condition on the time. */
function createCustomerFilter(me: Me, { groupIds, conditions = [] }: Filter = {}, period: string[]): (visit: Visit) => boolean {
  const others = conditions.filter(condition => !isPeriod(condition))
  const met = (conditions: Condition[]) => new Set(filterCustomers(me, { groupIds, conditions }).map(({ id }) => id))
  const ever = met(others)
  const inPeriod = others.length ? met([...others, periodCondition(period)]) : ever
  return ({ special, customerId }) => (special ? ever : inPeriod).has(customerId)
}

function figures(own: Visit[]): Figures {
  const customerIds = new Set(own.filter(({ special }) => !special).map(({ customerId }) => customerId))
  return {
    visits: own,
    customers: [...customerIds].map(id => customerOf(id)!),
    by: keyOf => new Map([...groupBy(own, keyOf)].map(([key, visits]) => [key, figures(visits)])),
  }
}

/** Everything that analytics says of a project is counted from this. */
export function figuresOf(estateId: string, query: FiguresQuery): Figures {
  const { startTime = '', endTime = '', config, customerParam, me, isCounted = () => true } = query
  const [from, to] = [startTime ? toTime(startTime) : 0, endTime ? toTime(endTime) : Infinity]
  const { visitType = 'all', visitTypes = [] } = settings({ config })
  const stages = visitType === 'all' ? visitTypes.filter(type => type !== 'special') : [visitType]
  const isChosen = me ? createCustomerFilter(me, customerParam?.tempCondition as Filter | undefined, [startTime, endTime]) : () => true
  return figures(visits.filter(visit => visit.estateId === estateId
    && visit.startTime >= from && visit.startTime <= to
    && (!stages.length || stages.includes(stageOf(visit)))
    && isChosen(visit)
    && isCounted(visit)))
}
