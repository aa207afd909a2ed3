import type { Me } from '../../account/sessions'
import type { Customer } from '../../customers/customers'
import type { Visit } from '../../visits/visits'
import type { BoardQuery } from '../board'
import { intentMarkIntent, intentPageByCus, intentSpeech, intentStatByCus, intentStatByTeam, intentStatByUser } from '@/api/board'
import { fetchCustomerIntentFbApi } from '@/api/visit'
import { personOf } from '../../account/people'
import { percent } from '../../analytics/measures'
import { answer, refuse } from '../../core/http'
import { pageOf } from '../../core/paging'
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

/** With their latest visit of the period, and what became of the invitation. The latest comes first. */
function highIntents(query: BoardQuery, me: Me) {
  const { customers, visits: received } = boardFigures(query, me)
  return customers.filter(isHigh).map((customer) => {
    const own = received.filter(({ customerId, special }) => customerId === customer.id && !special)
    const invited = own.filter(visit => invitationsIn(visit, me).length)
    const cameBack = visits.some(({ customerId, startTime }) => customerId === customer.id && invited.some(visit => startTime > visit.startTime))
    return {
      customer,
      latest: own[0]!,
      invitations: invited.flatMap(visit => invitationsIn(visit, me)),
      inviteStatus: !invited.length ? NOT_INVITED : cameBack ? CAME_BACK : INVITED,
    }
  })
}

function intentsOf(query: BoardQuery, me: Me) {
  const own = highIntents(query, me)
  const inState = (state: number) => own.filter(({ inviteStatus }) => inviteStatus === state).length
  return { highIntentTotal: own.length, inviteTotal: inState(INVITED), visitedTotal: inState(CAME_BACK), unInviteTotal: inState(NOT_INVITED) }
}

const highIntentRate = (query: BoardQuery, me: Me) => percent(highIntents(query, me).length, boardFigures(query, me).customers.length)

const total = ({ highIntentTotal }: { highIntentTotal: number }) => highIntentTotal

answerBoard(intentStatByCus, (query, me) => {
  const { current, ringRate } = changeOf(query, asked => highIntents(asked, me).length)
  return { current, ringRate, intentRate: highIntentRate(query, me) }
})
answerBoard(intentStatByUser, (query, me) => ranked(staffRows(query, me), own => intentsOf(own, me), total))
/** A team that received nobody has no share. */
answerBoard(intentStatByTeam, (query, me) => ranked(teamRows(query, me), own => ({ ...intentsOf(own, me), ...boardFigures(own, me).customers.length && { highIntentRate: highIntentRate(own, me) } }), total))

answerBoard(intentPageByCus, (query, me) => pageOf(highIntents(query, me), { page: Number(query.page), size: Number(query.size) }, ({ customer: { id, name, phone, gender, avatar }, latest, inviteStatus, invitations }) => ({
  cusId: id,
  cusName: name,
  phone: maskedPhone(phone),
  gender,
  customerAvatar: avatar,
  avatar: personOf(latest.userId)!.avatar,
  visitStartTime: clock(latest.startTime),
  inviteStatus,
  invitedDetails: invitations.map(({ audioId, speechId }) => ({ fileId: { id: audioId }, speechId })),
})))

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
