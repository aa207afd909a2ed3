import type { Customer } from './customers'
import type { CollaboratorRight } from '@/api/collaborate'
import { randomBytes } from 'node:crypto'
import { DAY } from '@/utils/date'
import { projects } from '../account/organization'
import { LimitedMap } from '../core/limitedMap'
import { customers } from './customers'

export interface Member { id: string, userId: string, authority: CollaboratorRight }
export interface Application { id: string, userId: string, authority: CollaboratorRight, state: 'waiting' | 'approved' | 'rejected' }

/** The people with whom a consultant shares a customer, in one record for each customer. The record's id and the link's token can't be guessed, because everybody who knows them may use them. */
export interface Collaboration {
  id: string
  customerId: string
  members: Member[]
  link: {
    on: boolean
    /** Who may open the link: 0 only members, 1 everybody who works in the project, 2 everybody. */
    visibility: 0 | 1 | 2 | null
    days: 7 | 14 | null
    since: number
    token: string
    /** Colleagues who have opened the link. */
    holders: Set<string>
  }
  /** How often each person has viewed the customer: colleagues by their id, outsiders by their device. */
  views: { inside: Map<string, number>, outside: Map<string, number> }
  applications: Application[]
}

export const collaborations = new Map<string, Collaboration>()
/** One person with the link could pretend to be many viewers, so only this many are kept. */
const MAX_OUTSIDERS = 200
const secret = () => randomBytes(16).toString('hex')

/** Creates the record when it is first needed. */
export function collaborationOf({ id: customerId }: Customer): Collaboration {
  const existing = collaborations.get(customerId)
  if (existing)
    return existing
  const begun: Collaboration = {
    id: secret(),
    customerId,
    members: [],
    link: { on: false, visibility: null, days: null, since: 0, token: secret(), holders: new Set() },
    views: { inside: new Map(), outside: new LimitedMap(MAX_OUTSIDERS) },
    applications: [],
  }
  collaborations.set(customerId, begun)
  return begun
}

const find = (isWanted: (collaboration: Collaboration) => boolean) => [...collaborations.values()].find(isWanted)
export const collaborationBy = (id: string) => find(collaboration => collaboration.id === id)
export const collaborationByLink = (token: string) => find(({ link }) => link.token === token)
export const collaborationOfMember = (memberId: string) => find(({ members }) => members.some(({ id }) => id === memberId))
export function collaborationOfApplication(applicationId: string): Collaboration | undefined {
  return find(({ applications }) => applications.some(({ id }) => id === applicationId))
}

export const addView = (views: Map<string, number>, viewer: string) => void views.set(viewer, (views.get(viewer) ?? 0) + 1)

/** Gives a colleague access to a customer, and replaces any earlier right. Also approves the colleague's waiting application, unless it asks for more. */
export function grantAccess({ members, applications }: Collaboration, userId: string, authority: CollaboratorRight): void {
  const member = members.find(member => member.userId === userId)
  if (member)
    member.authority = authority
  else
    members.push({ id: secret(), userId, authority })
  applications
    .filter(application => application.userId === userId && application.state === 'waiting' && ['VIEW', authority].includes(application.authority))
    .forEach(application => application.state = 'approved')
}

export const isLinkValid = ({ on, since, days }: Collaboration['link']) => on && Date.now() < since + (days ?? 0) * DAY

export function closeLink({ link }: Collaboration): void {
  link.on = false
  link.holders.clear()
}

/** A link that is opened again gets a new token, so people with the old link stay out. `days` count from the moment when the consultant chose them. */
export function openLink(collaboration: Collaboration, visibility: 0 | 1 | 2, days: 7 | 14): void {
  const { link } = collaboration
  if (!isLinkValid(link)) {
    closeLink(collaboration)
    Object.assign(link, { on: true, token: link.since ? secret() : link.token, since: Date.now() })
  }
  if (link.days !== days)
    link.since = Date.now()
  Object.assign(link, { visibility, days })
}

export function isShared(customer: Customer): boolean {
  const { members, link } = collaborationOf(customer)
  return members.length > 0 || isLinkValid(link)
}
export const memberOf = (customer: Customer, userId: string) => collaborationOf(customer).members.find(member => member.userId === userId)

export function endSharing(customer: Customer): void {
  const collaboration = collaborationOf(customer)
  collaboration.members.length = 0
  closeLink(collaboration)
}

// In the demo, some customers are already shared: the first ones of a project for viewing, the others for editing.
for (const { id: estateId } of projects) {
  const projectCustomers = customers.filter(customer => customer.estateId === estateId && customer.valid)
  const colleagues = [...new Set(projectCustomers.map(({ consultantId }) => consultantId))]
  projectCustomers.filter((_, at) => at % 7 === 3).forEach((customer, at) => {
    const others = colleagues.filter(colleague => colleague !== customer.consultantId)
    if (others.length)
      grantAccess(collaborationOf(customer), others[at % others.length]!, at < others.length ? 'VIEW' : 'EDIT')
  })
}
