import type { FiguresQuery } from './world/figures'
import type { Me } from './world/sessions'
import { answer } from './http'
import { customersIn } from './world/customerGroups'

/** Everybody has groups of customers of their own: figures that are filtered by some learn here who belongs to them. */
function withMembers<Query>(query: Query, me: Me): Query {
  const { customerParam } = query as FiguresQuery
  const groupIds = (customerParam?.tempCondition?.groupIds ?? []).map(String).filter(id => id !== '0')
  const members = groupIds.length ? new Set(customersIn(me, '0', { groupIds }).map(({ id }) => id)) : undefined
  return customerParam ? { ...query, customerParam: { ...customerParam, members } } : query
}

export const answerFigures: typeof answer = (endpoint, run) => answer(endpoint, (query, me) => run(withMembers(query, me), me))
