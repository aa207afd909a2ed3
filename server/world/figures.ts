import type { Customer } from './customers'
import type { HitFact } from './models'
import type { Visit } from './visits'
import type { CardConfig, CustomerFilter } from '@/api/analytics'
import { toTime } from '@/utils/date'
import { readJson } from '@/utils/msg'
import { customers } from './customers'
import { hits } from './models'
import { people } from './people'
import { teams } from './places'
import { visits } from './visits'

export interface FiguresQuery {
  startTime?: string
  endTime?: string
  /** A card's settings as JSON text; its visit stages count. */
  config?: string
  customerParam?: CustomerFilter | null
}

/** The visits that a figure counts, with the customers of those that are no special ones; `by` splits them by a key, a team, a consultant or a period. */
export interface Figures {
  visits: Visit[]
  customers: Customer[]
  by: <Key>(keyOf: (visit: Visit) => Key) => Map<Key, Figures>
}

export type Stage = 'first' | 'second' | 'third_more'

export function groupBy<Item, Key>(list: Item[], keyOf: (item: Item) => Key): Map<Key, Item[]> {
  const groups = new Map<Key, Item[]>()
  for (const item of list)
    groups.set(keyOf(item), [...groups.get(keyOf(item)) ?? [], item])
  return groups
}

const customerById = new Map(customers.map(customer => [customer.id, customer]))
const customerOfVisit = ({ customerId }: Visit) => customerById.get(customerId)!

// ── What visits are grouped by ──────────────────────────────────────────────

export const stageOf = ({ order }: Visit): Stage => order === 1 ? 'first' : order === 2 ? 'second' : 'third_more'
export const consultantOf = ({ userId }: Visit) => userId
export function teamOf({ userId, estateId }: Pick<Visit, 'userId' | 'estateId'>) {
  const posts = people.find(({ id }) => id === userId)?.posts ?? []
  const teamId = posts.flatMap(({ estates }) => estates).find(estate => estate.estateId === estateId)?.teamId
  return teams.find(({ id }) => id === teamId)
}

const hitsOf = groupBy(hits, ({ audioId }) => audioId)
export const hitsOfVisit = ({ recordingIds }: Visit): HitFact[] => recordingIds.flatMap(id => hitsOf.get(id) ?? [])

// ── Which of them count ─────────────────────────────────────────────────────

/** The values that conditions are held against, by field code; those of the profile have codes of their own. */
const fields: Record<string, (customer: Customer) => unknown> = {
  user_id: ({ consultantId }) => consultantId,
  intent_level: ({ intent }) => intent,
  ai_intent_level: ({ aiIntent }) => aiIntent,
  deal_status: ({ deal }) => deal,
  visit_status: ({ id }) => Math.max(0, ...visits.filter(({ customerId }) => customerId === id).map(({ order }) => order)),
}

/** The period of the request stands in place of a condition on the time. */
function meets(customer: Customer, { tempCondition }: CustomerFilter): boolean {
  return tempCondition.conditions.every(({ fieldCode, values }) => {
    const value = fields[fieldCode]?.(customer) ?? customer.profile[fieldCode as keyof Customer['profile']]
    return value === undefined || !values.length || [value].flat().some(own => values.map(String).includes(String(own)))
  })
}

function figures(own: Visit[]): Figures {
  return {
    visits: own,
    customers: [...new Set(own.filter(({ special }) => !special).map(customerOfVisit))],
    by: keyOf => new Map([...groupBy(own, keyOf)].map(([key, visits]) => [key, figures(visits)])),
  }
}

/** Everything that analytics says of a project is counted from this. */
export function figuresOf(estateId: string, { startTime, endTime, config = '', customerParam }: FiguresQuery): Figures {
  const [from, to] = [startTime ? toTime(startTime) : 0, endTime ? toTime(endTime) : Infinity]
  const { visitType = 'all', visitTypes = [] } = readJson<CardConfig>(config)
  const stages = visitType === 'all' ? visitTypes.filter(type => type !== 'special') : [visitType]
  return figures(visits.filter(visit => visit.estateId === estateId
    && visit.startTime >= from && visit.startTime <= to
    && (!stages.length || stages.includes(stageOf(visit)))
    && (!customerParam || meets(customerOfVisit(visit), customerParam))))
}
