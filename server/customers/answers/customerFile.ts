import type { Model } from '../../models/models'
import type { Visit } from '../../visits/visits'
import type { FoundItem, Receiver } from '@/api/customerFile'
import { customerInfo } from '@/api/customerFile'
import { personOf } from '../../account/people'
import { answer, refuse } from '../../core/http'
import { formatTimestamp, maskedPhone } from '../../core/texts'
import { dimensionsOf, LABELS, modelOf, NEEDS, RISKS, SALES, talkPointOf } from '../../models/models'
import { visibleVisits } from '../../visits/visitAccess'
import { hitsOfVisit, isValidHit, recordingsOf } from '../../visits/visitFacts'
import { isRecorded } from '../../visits/visits'
import { maySeeCustomer } from '../customerAccess'
import { visitStage } from '../customerFacts'
import { customerOf } from '../customers'

function receivers(ids: string[]): Receiver[] {
  const people = [...new Set(ids)].map(id => personOf(id)!)
  return people.map(({ name, avatar }) => ({ saleName: name, saleAvatar: avatar }))
}
const receiversOf = ({ userId, assistantIds }: Visit) => [userId, ...assistantIds]

/** The talk points that came up in these visits, grouped by the dimensions of the models. */
function findItems(visits: Visit[], ...categories: number[]): FoundItem[] {
  const hits = [...new Set(visits.flatMap(hitsOfVisit))].filter(isValidHit)
  const models = [...new Set(visits.flatMap(({ modelIds }) => modelIds))].map(id => modelOf(id)!)
  const foundBy = ({ id, modelCategory }: Model) => dimensionsOf(id).map(({ name, speechIds }) => ({
    dimensionName: name,
    modelCategory,
    speechInfos: speechIds
      .map(id => ({ speechName: talkPointOf(id)!.name, count: hits.filter(({ speechId }) => speechId === id).length }))
      .filter(({ count }) => count),
  }))
  return categories
    .flatMap(category => models.filter(({ modelCategory }) => modelCategory === category))
    .flatMap(foundBy)
    .filter(({ speechInfos }) => speechInfos.length)
}

/** Users who may see one of the customer's visits also see who the customer is, but nothing about the other visits. */
answer(customerInfo, ({ id }, me) => {
  const customer = customerOf(id) ?? refuse('该客户不存在')
  const customerVisits = visibleVisits(me).filter(({ customerId }) => customerId === customer.id)
  if (!customerVisits.length && !maySeeCustomer(me, customer))
    refuse('没有查看该客户的权限')
  const { name, phone, gender, avatar, consultantId, aiIntent, deal, thirdId } = customer
  const owner = personOf(consultantId)
  return {
    customerInfo: {
      name,
      phone: maskedPhone(phone),
      gender,
      customerAvatar: avatar,
      saleAvatar: owner?.avatar,
      cusStatus: 30 + visitStage(customer),
      intentLevelAi: aiIntent,
      hasDeal: deal,
    },
    ownerConsultant: owner && { name: owner.name },
    saleInfos: receivers(customerVisits.flatMap(receiversOf)),
    communicationDimensions: findItems(customerVisits, SALES, NEEDS, RISKS),
    labels: findItems(customerVisits, LABELS),
    visitInfos: customerVisits.map(visit => ({
      id: visit.id,
      thirdId: thirdId && `${thirdId}-${visit.order}`,
      visitSpecial: Boolean(visit.special),
      visitTime: formatTimestamp(visit.startTime),
      bindAudios: isRecorded(visit),
      audiosDuration: recordingsOf(visit).reduce((sum, { duration }) => sum + duration, 0),
      saleInfos: receivers(receiversOf(visit)),
    })),
  }
})
