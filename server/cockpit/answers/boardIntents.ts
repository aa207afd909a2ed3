import type { Me } from '../../account/sessions'
import type { Customer } from '../../customers/customers'
import type { Visit } from '../../visits/visits'
import type { BoardQuery } from '../board'
import type { IntentCustomer } from '@/api/board'
import { intentMarkIntent, intentPageByCus, intentSpeech, intentStatByCus, intentStatByTeam, intentStatByUser } from '@/api/board'
import { fetchCustomerIntentFbApi } from '@/api/visit'
import { personOf } from '../../account/people'
import { percent } from '../../analytics/measures'
import { answer, refuse } from '../../core/http'
import { numbers, pageOf } from '../../core/paging'
import { clock, maskedPhone } from '../../core/texts'
import { customerToEdit } from '../../customers/customerAccess'
import { customerOf } from '../../customers/customers'
import { idIn, talkPointOf } from '../../models/modelOutline'
import { hitsOfVisit } from '../../visits/visitFacts'
import { visits } from '../../visits/visits'
import { answerBoard, boardFigures, changeOf, ranked, staffRows, teamRows } from '../board'

const NOT_INVITED = 0
const INVITED = 1
const CAME_BACK = 2

/** 邀约样板间 and 预约复访. */
const invitations = ['927', '929']
const invitationsOf = ({ tenantId }: Me) => invitations.map(id => idIn(tenantId, id))

/** The model judges them most likely to buy. */
const isHigh = ({ aiIntent }: Customer) => aiIntent === 'A'

const invitationsIn = (visit: Visit, me: Me) => hitsOfVisit(visit).filter(({ speechId }) => invitationsOf(me).includes(speechId))
answerBoard(intentSpeech, (_, me) => invitationsOf(me).map(speechId => ({ speechId, speechName: talkPointOf(speechId)!.name })))

function inviteStatusOf(customer: Customer, invited: Visit[]): number {
  if (!invited.length)
    return NOT_INVITED
  const cameAfter = ({ startTime }: Visit) => visits.some(visit => visit.customerId === customer.id && visit.startTime > startTime)
  return invited.some(cameAfter) ? CAME_BACK : INVITED
}

/** With their latest visit of the period, and what became of the invitation. The latest comes first. */
function highIntents(query: BoardQuery, me: Me) {
  const { customers, visits: received } = boardFigures(query, me)
  return customers.filter(isHigh).map((customer) => {
    const own = received.filter(({ customerId, special }) => customerId === customer.id && !special)
    const invited = own.filter(visit => invitationsIn(visit, me).length)
    return {
      customer,
      latest: own[0]!,
      invitations: invited.flatMap(visit => invitationsIn(visit, me)),
      inviteStatus: inviteStatusOf(customer, invited),
    }
  })
}

type HighIntent = ReturnType<typeof highIntents>[number]

function intentsOf(query: BoardQuery, me: Me) {
  const own = highIntents(query, me)
  const inState = (state: number) => own.filter(({ inviteStatus }) => inviteStatus === state).length
  return {
    highIntentTotal: own.length,
    inviteTotal: inState(INVITED),
    visitedTotal: inState(CAME_BACK),
    unInviteTotal: inState(NOT_INVITED),
  }
}

const highIntentRate = (query: BoardQuery, me: Me) => percent(highIntents(query, me).length, boardFigures(query, me).customers.length)

const total = ({ highIntentTotal }: { highIntentTotal: number }) => highIntentTotal

answerBoard(intentStatByCus, (query, me) => {
  const { current, ringRate } = changeOf(query, asked => highIntents(asked, me).length)
  return { current, ringRate, intentRate: highIntentRate(query, me) }
})
answerBoard(intentStatByUser, (query, me) => ranked(staffRows(query, me), own => intentsOf(own, me), total))
answerBoard(intentStatByTeam, (query, me) => ranked(teamRows(query, me), (own) => {
  const hasReceived = boardFigures(own, me).customers.length > 0
  return { ...intentsOf(own, me), ...hasReceived && { highIntentRate: highIntentRate(own, me) } }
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
    visitStartTime: clock(latest.startTime),
    inviteStatus,
    invitedDetails: invitations.map(({ audioId, speechId }) => ({ fileId: { id: audioId }, speechId })),
  }
}
answerBoard(intentPageByCus, (query, me) => pageOf(highIntents(query, me), numbers(query), showIntent))

/** A manager knows better than the model. */
answerBoard(intentMarkIntent, ({ customerId }, me) => {
  const customer = customerOf(customerId)
  if (customer?.estateId !== me.estateId)
    refuse('没有该客户')
  customer!.aiIntent = 'C'
  return null
})
/** So does whoever looks after them. */
answer(fetchCustomerIntentFbApi, ({ customerId }, me) => {
  customerToEdit(me, customerId).aiIntent = 'C'
  return null
})
