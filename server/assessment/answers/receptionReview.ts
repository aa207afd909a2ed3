import type { Me } from '../../account/sessions'
import type { Visit } from '../../visits/visits'
import { fetchAudioDetailApi, fetchDizevSopDetailApi, fetchDizevSopDetailV3Api, fetchGetRhetoricComparisonCutApi, fetchGetRhetoricComparisonFeedbackByVisitIdApi, fetchServiceScoreCompareApi } from '@/api/assessmentMeeting'
import { answer, refuse } from '../../core/http'
import { maySeeCustomer } from '../../customers/customerAccess'
import { customerOf } from '../../customers/customers'
import { tabOf } from '../../customers/customerVisits'
import { stretchesOf, toldPointsOf } from '../../models/toldPoints'
import { recordingOf } from '../../recordings/recordings'
import { visitOf } from '../../visits/visits'
import { comparisonOf, overviewOf } from '../comparisons'

function visitFor(me: Me, id: string): Visit {
  const visit = visitOf(id)
  return visit && maySeeCustomer(me, customerOf(visit.customerId)!) ? visit : refuse('该来访单不存在')
}

const videoFlagOf = (visit: Visit) => Number(tabOf(visit).hasVideo)
for (const detail of [fetchDizevSopDetailV3Api, fetchDizevSopDetailApi])
  answer(detail, ({ visitId }, me) => ({ hasVideo: videoFlagOf(visitFor(me, visitId)) }))
answer(fetchAudioDetailApi, ({ visitId }, me) => {
  const visit = visitFor(me, visitId)
  return { audios: visit.recordingIds.map(id => ({ id, hasVideo: videoFlagOf(visit) })) }
})

answer(fetchServiceScoreCompareApi, ({ visitId, type }, me) => {
  const visit = visitFor(me, visitId)
  return type === 1 ? comparisonOf(visit) : overviewOf(customerOf(visit.customerId)!)
})
answer(fetchGetRhetoricComparisonFeedbackByVisitIdApi, ({ visitId }, me) => toldPointsOf(visitFor(me, visitId)))
answer(fetchGetRhetoricComparisonCutApi, ({ visitId, rhetoricId }, me) => {
  const visit = visitFor(me, visitId)
  const stretches = stretchesOf(visit, rhetoricId)
  const detail = visit.recordingIds.map(audioId => ({
    audioId,
    url: recordingOf(audioId)!.url,
    data: stretches.filter(stretch => stretch.audioId === audioId),
  }))
  return { detail }
})
