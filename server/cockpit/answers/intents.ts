import type { Me } from '../../account/sessions'
import type { Customer } from '../../customers/customers'
import type { Visit } from '../../visits/visits'
import type { CockpitQuery } from '../cockpit'
import type { IntentCustomer } from '@/api/cockpit'
import { intentMarkIntent, intentPageByCus, intentSpeech, intentStatByCus, intentStatByTeam, intentStatByUser } from '@/api/cockpit'
import { fetchCustomerIntentFbApi } from '@/api/visit'
import { personOf } from '../../account/people'
import { percent } from '../../analytics/measures'
import { answer, refuse } from '../../core/http'
import { pageOf, parsePaging } from '../../core/paging'
import { formatTimestamp, maskedPhone } from '../../core/texts'
import { customerToEdit } from '../../customers/customerAccess'
import { customerOf } from '../../customers/customers'
import { talkPointOf, tenantCopyId } from '../../models/modelOutline'
import { hitsOfVisit } from '../../visits/visitFacts'
import { visits } from '../../visits/visits'
import { answerCockpit, changeOf, cockpitFigures, ranked, staffRows, teamRows } from '../cockpit'

const NOT_INVITED = 0
const INVITED = 1
const CAME_BACK = 2

/** 邀约样板间 and 预约复访. */
const invitations = ['927', '929']
const invitationsOf = ({ tenantId }: Me) => invitations.map(id => tenantCopyId(tenantId, id))

/** Whether the model rates the customer as most likely to buy. */
const isHigh = ({ aiIntent }: Customer) => aiIntent === 'A'

const invitationsIn = (visit: Visit, me: Me) => hitsOfVisit(visit).filter(({ speechId }) => invitationsOf(me).includes(speechId))
answerCockpit(intentSpeech, (_, me) => invitationsOf(me).map(speechId => ({ speechId, speechName: talkPointOf(speechId)!.name })))

function inviteStatusOf(customer: Customer, invited: Visit[]): number {
  if (!invited.length)
    return NOT_INVITED
  const cameAfter = ({ startTime }: Visit) => visits.some(visit => visit.customerId === customer.id && visit.startTime > startTime)
  return invited.some(cameAfter) ? CAME_BACK : INVITED
}

/** The customers with high intent, their latest visit in the period, and the state of their invitation. The customer with the latest visit comes first. */
function highIntents(query: CockpitQuery, me: Me) {
  const { customers, visits: received } = cockpitFigures(query, me)
  return customers.filter(isHigh).map((customer) => {
    const customerVisits = received.filter(({ customerId, special }) => customerId === customer.id && !special)
    const invited = customerVisits.filter(visit => invitationsIn(visit, me).length)
    return {
      customer,
      latest: customerVisits[0]!,
      invitations: invited.flatMap(visit => invitationsIn(visit, me)),
      inviteStatus: inviteStatusOf(customer, invited),
    }
  })
}

type HighIntent = ReturnType<typeof highIntents>[number]

function intentsOf(query: CockpitQuery, me: Me) {
  const intents = highIntents(query, me)
  const inState = (state: number) => intents.filter(({ inviteStatus }) => inviteStatus === state).length
  return {
    highIntentTotal: intents.length,
    inviteTotal: inState(INVITED),
    visitedTotal: inState(CAME_BACK),
    unInviteTotal: inState(NOT_INVITED),
  }
}

const highIntentRate = (query: CockpitQuery, me: Me) => percent(highIntents(query, me).length, cockpitFigures(query, me).customers.length)

const total = ({ highIntentTotal }: { highIntentTotal: number }) => highIntentTotal

answerCockpit(intentStatByCus, (query, me) => {
  const { current, ringRate } = changeOf(query, periodQuery => highIntents(periodQuery, me).length)
  return { current, ringRate, intentRate: highIntentRate(query, me) }
})
answerCockpit(intentStatByUser, (query, me) => ranked(staffRows(query, me), rowQuery => intentsOf(rowQuery, me), total))
answerCockpit(intentStatByTeam, (query, me) => ranked(teamRows(query, me), (rowQuery) => {
  const hasReceived = cockpitFigures(rowQuery, me).customers.length > 0
  return { ...intentsOf(rowQuery, me), ...hasReceived && { highIntentRate: highIntentRate(rowQuery, me) } }
}, total))

function showIntent({ customer, latest, inviteStatus, invitations }: HighIntent): IntentCustomer {
  const { id, name, phone, gender, avatar } = customer
  return {
    cusId: id,
    cusName: name,
    phone: maskedPhone(phone),
    gender,
    customerAvatar: avatar,
    avatar: personOf(latest.userId)!.avatar,
    visitStartTime: formatTimestamp(latest.startTime),
    inviteStatus,
    invitedDetails: invitations.map(({ audioId, speechId }) => ({ fileId: { id: audioId }, speechId })),
  }
}
answerCockpit(intentPageByCus, (query, me) => pageOf(highIntents(query, me), parsePaging(query), showIntent))

/** A manager corrects the model: this customer isn't likely to buy. */
answerCockpit(intentMarkIntent, ({ customerId }, me) => {
  const customer = customerOf(customerId)
  if (customer?.estateId !== me.estateId)
    refuse('该客户不存在')
  customer!.aiIntent = 'C'
  return null
})
/** Users who may edit the customer can correct the model in the same way. */
answer(fetchCustomerIntentFbApi, ({ customerId }, me) => {
  customerToEdit(me, customerId).aiIntent = 'C'
  return null
})
