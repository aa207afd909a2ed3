import type { Me } from '../account/sessions'
import type { Collaboration } from './collaborations'
import type { Customer } from './customers'
import type { CollaboratorRight } from '@/api/collaborate'
import { findAssignment, isManager, personOf } from '../account/people'
import { refuse } from '../core/http'
import { collaborationByLink, collaborationOf, isLinkValid, memberOf } from './collaborations'
import { customerOf, customers } from './customers'

/** The customers of the current project; none if the user no longer works there. */
export function projectCustomers({ post, estateId }: Me): Customer[] {
  return findAssignment(post, estateId) ? customers.filter(customer => customer.estateId === estateId) : []
}

/** The user's own customers; for managers, all customers of the project. `authorityOver` decides which other customers a user may open. */
export function customerBookOf(me: Me): Customer[] {
  const ofProject = projectCustomers(me)
  return isManager(me) ? ofProject : ofProject.filter(({ consultantId }) => consultantId === me.userId)
}

function teamOf(userId: string, estateId: string): string | undefined {
  return personOf(userId)?.posts.map(post => findAssignment(post, estateId)?.teamId).find(Boolean)
}

/**
 * Decides who may see or change a customer:
 * the consultant, managers, colleagues with whom the customer is shared, holders of the link, and the consultant's team.
 */
export function authorityOver(me: Me, customer: Customer): CollaboratorRight | 'NONE' {
  const { estateId, consultantId } = customer
  const assignment = findAssignment(me.post, estateId)
  if (!assignment)
    return 'NONE'
  const memberRight = memberOf(customer, me.userId)?.authority
  if (consultantId === me.userId || isManager(me, estateId) || memberRight === 'EDIT')
    return 'EDIT'
  const { link } = collaborationOf(customer)
  const isInTeam = assignment.teamId && assignment.teamId === teamOf(consultantId, estateId)
  return memberRight || isInTeam || (link.visibility && isLinkValid(link) && link.holders.has(me.userId)) ? 'VIEW' : 'NONE'
}

export const maySeeCustomer = (me: Me, customer: Customer) => authorityOver(me, customer) !== 'NONE'
export const mayEditCustomer = (me: Me, customer: Customer) => authorityOver(me, customer) === 'EDIT'

/** Users who have opened the customer's link may see the customer from then on. This ends when the link ends, or when only collaborators may use it. */
export function joinByLink({ userId }: Me, customer: Customer, token?: string): void {
  const { link } = collaborationOf(customer)
  if (token === link.token)
    link.holders.add(userId)
}

/** `id` can be the customer's id in any of the systems. */
export function customerFor(me: Me, id: string): Customer {
  const customer = customerOf(id)
  return customer && maySeeCustomer(me, customer) ? customer : refuse('暂无权限')
}

export function customerToEdit(me: Me, id: string): Customer {
  const customer = customerFor(me, id)
  return mayEditCustomer(me, customer) ? customer : refuse('没有编辑该客户的权限')
}

// ── Without a login, by the token of a link ─────────────────────────────────

export function collaborationForToken(token: string): Collaboration {
  const collaboration = collaborationByLink(token)
  return collaboration && isLinkValid(collaboration.link) ? collaboration : refuse('链接已失效')
}

/** Finds only the customer of this link, and only if everybody may open the link. `id` can be the customer's id in any of the systems. */
export function customerForToken(token: string, id: string): Customer {
  const { customerId, link } = collaborationForToken(token)
  const customer = customerOf(id)
  return customer?.id === customerId && link.visibility === 2 ? customer : refuse('暂无权限')
}
