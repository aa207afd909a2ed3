import type { Customer } from '../customers'
import type { PointKind } from '../focusPoints'
import type { FocusPoint, FocusPoints } from '@/api/customerCards'
import { outFocusList, outPointList, outRiskList, outSellingPointReach } from '@/api/collaborate'
import { deleteFocus, focusList, likeList, pointList, riskList, sellingPointReach } from '@/api/customerCards'
import { projectOf } from '../../account/organization'
import { answer, answerAnyone, refuse } from '../../core/http'
import { dimensionsOf, hitsOf, modelsOf, RISKS, SALES, talkPointOf } from '../../models/models'
import { isValidHit } from '../../visits/visitFacts'
import { visitOfRecording } from '../../visits/visits'
import { commentsOn } from '../comments'
import { customerFor, customerForToken, customerToEdit } from '../customerAccess'
import { allVisits, recordingIdsBy, tabOf, visitsBy } from '../customerVisits'
import { pointOf, pointsOfVisit, removePoint } from '../focusPoints'
import { reachOf } from '../serviceScores'

const tenantOf = ({ estateId }: Customer) => projectOf(estateId)!.tenantId

function focusPointsOf(customer: Customer, kind: PointKind): FocusPoints {
  const visits = visitsBy(customer)
  const newest = visits.length > 1 ? visits.at(-1) : undefined
  const pointsWithVisit = visits.flatMap(visit => pointsOfVisit(visit, kind).map(point => ({ ...point, visit })))
  const shown = pointsWithVisit.map(({ kind, className, visit, ...point }) => ({
    ...point,
    focus: commentsOn(customer.id, point.id).length > 0,
    isNew: visit === newest && !pointsWithVisit.some(other => other.visit !== newest && other.valueStr === point.valueStr),
  }))
  return {
    show: pointsWithVisit.length > 0,
    allPoints: shown,
    points: visits.map(visit => ({ ...tabOf(visit), focusList: shown.filter((_, at) => pointsWithVisit[at]!.visit === visit) })),
  }
}
answer(focusList, ({ customerId }, me) => focusPointsOf(customerFor(me, customerId), 'focus'))
answer(pointList, ({ customerId }, me) => focusPointsOf(customerFor(me, customerId), 'resistance'))
answerAnyone(outFocusList, ({ customerId, token }) => focusPointsOf(customerForToken(token, customerId), 'focus'))
answerAnyone(outPointList, ({ customerId, token }) => focusPointsOf(customerForToken(token, customerId), 'resistance'))
answer(likeList, ({ customerId }, me) => {
  const { allPoints, points } = focusPointsOf(customerFor(me, customerId), 'focus')
  const liked = (list: FocusPoint[]) => list.filter(({ focus }) => focus)
  return {
    show: liked(allPoints).length > 0,
    allPoints: liked(allPoints),
    points: points.map(visit => ({ ...visit, focusList: liked(visit.focusList) })),
  }
})
answer(deleteFocus, ({ id }, me) => {
  const point = pointOf(id) ?? refuse('该关注点已删除')
  const visit = visitOfRecording(point.audios[0]!.id) ?? refuse('该关注点已删除')
  customerToEdit(me, visit.customerId)
  removePoint(point)
  return null
})

function reachedBy(customer: Customer, excludeFirstVisit: string) {
  const visits = visitsBy(customer).filter(({ order }) => order > 1 || excludeFirstVisit !== 'true')
  const [model] = modelsOf(tenantOf(customer), SALES)
  const reached = (audioIds: string[]) => reachOf(customer.id, audioIds, model!.id)
  return {
    show: recordingIdsBy(customer).length > 0,
    points: [
      { ...allVisits, dimensions: reached(visits.flatMap(({ recordingIds }) => recordingIds)) },
      ...visits.map(visit => ({ ...tabOf(visit), dimensions: reached(visit.recordingIds) })),
    ],
  }
}
answer(sellingPointReach, ({ customerId, excludeFirstVisit }, me) => reachedBy(customerFor(me, customerId), excludeFirstVisit))
answerAnyone(outSellingPointReach, ({ customerId, excludeFirstVisit, token }) =>
  reachedBy(customerForToken(token, customerId), excludeFirstVisit))

function risksOf(customer: Customer) {
  const audioIds = recordingIdsBy(customer)
  const newest = visitsBy(customer).at(-1)?.recordingIds ?? []
  const hits = audioIds.flatMap(hitsOf).filter(isValidHit)
  const dimensions = modelsOf(tenantOf(customer), RISKS).flatMap(({ id }) => dimensionsOf(id))
  const tags = dimensions.flatMap(({ name, speechIds }) => speechIds.map((speechId) => {
    const pointHits = hits.filter(hit => hit.speechId === speechId)
    return {
      speechId,
      speechName: talkPointOf(speechId)!.name,
      dimensionName: name,
      hasSelected: pointHits.length > 0,
      isNew: pointHits.length > 0 && audioIds.length > 1 && pointHits.every(({ audioId }) => newest.includes(audioId)),
      matches: pointHits.map(({ audioId }) => ({ audioId })),
    }
  }))
  return { risk: { tags: audioIds.length ? tags : [], match: tags.filter(({ hasSelected }) => hasSelected).length } }
}
answer(riskList, ({ customerId }, me) => risksOf(customerFor(me, customerId)))
answerAnyone(outRiskList, ({ customerId, token }) => risksOf(customerForToken(token, customerId)))
