import type { Me } from '../account/sessions'
import type { Filter } from '../customers/customerGroups'
import type { Customer } from '../customers/customers'
import type { Visit } from '../visits/visits'
import type { CardConfig, CustomerFilter } from '@/api/analytics'
import type { Condition } from '@/utils/conditions'
import { isPeriod, periodCondition } from '@/utils/conditions'
import { toTime } from '@/utils/date'
import { readJson } from '@/utils/readJson'
import { teams } from '../account/organization'
import { people } from '../account/people'
import { filterCustomers } from '../customers/customerGroups'
import { customerOf } from '../customers/customers'
import { visits } from '../visits/visits'

export interface FiguresQuery {
  startTime?: string
  endTime?: string
  /** A card's settings as JSON text. If they name stages, only visits of these stages count. */
  config?: string
  customerParam?: CustomerFilter | null
  /** The user who sends the request: only customers that this user's customer book lists under the filter count. Without a user, the whole project counts. */
  me?: Me
  dateType?: string
  /** A further condition that visits must meet to count. */
  isCounted?: (visit: Visit) => boolean
}

export const settings = ({ config = '' }: FiguresQuery) => readJson<CardConfig>(config)

/** The visits that a figure counts, and the customers of those that are not special. `by` splits both by a key, such as the consultant. */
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

// ── Which visits count ──────────────────────────────────────────────────────

/** Returns a test that accepts the visits of customers whom the customer book lists under the same filter. The request's period replaces the filter's own. */
function createCustomerFilter(me: Me, { groupIds, conditions = [] }: Filter = {}, period: string[]): (visit: Visit) => boolean {
  const others = conditions.filter(condition => !isPeriod(condition))
  const met = (conditions: Condition[]) => new Set(filterCustomers(me, { groupIds, conditions }).map(({ id }) => id))
  const ever = met(others)
  const inPeriod = others.length ? met([...others, periodCondition(period)]) : ever
  return ({ special, customerId }) => (special ? ever : inPeriod).has(customerId)
}

function figures(visits: Visit[]): Figures {
  const customerIds = new Set(visits.filter(({ special }) => !special).map(({ customerId }) => customerId))
  return {
    visits,
    customers: [...customerIds].map(id => customerOf(id)!),
    by: keyOf => new Map([...groupBy(visits, keyOf)].map(([key, visits]) => [key, figures(visits)])),
  }
}

/** The visits and customers that analytics, the cockpit and the managers' reports count. */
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
