import type { Meeting } from '../meetings'
import {
  customerDeepExcavation,
  dizevSopInternetSearch,
  dizevSopKnowledgeExplore,
  dizevTagIinternetSearch,
  dizevTagKnowledgeSearch,
  entryTypes,
  fetchDeeplyExploreApi,
  fetchDizevSopDetailApi,
  fetchDizevSopDetailV3Api,
  fetchDizevSopSubmitApi,
  fetchGetRhetoricComparisonCutApi,
  fetchServiceScoreCompareApi,
  fetchSopACorrectionApi,
  fetchSopAIgnoredApi,
  fetchSopDetailV2Api,
  fetchSopEvaluateApi,
  fetchSopNeedFieldApi,
  fetchSopStageApi,
  fetchSummaryEditApi,
  getDizevPage,
  getDizevRate,
  getImUrlApi,
} from '@/api/assessmentMeeting'
import { changes, manager, reads, visit } from '../../core/writes'
import { collaborationOf } from '../../customers/collaborations'
import { customerOf } from '../../customers/customers'
import { visitOf } from '../../visits/visits'
import { meetings } from '../meetings'

const isUnread = ({ type, stage, ignored }: Meeting) => type === entryTypes.recorded && stage === 2 && !ignored
const { id: sopId, customerId, visitId } = meetings.find(isUnread)!
const begun = { visitId: visit.id, customerId: visit.customerId, type: entryTypes.timed, fileId: '', duration: 60, stage: 1 }
/** The first request about a customer creates this entry. It is created here, so that the test doesn't treat it as a change. */
collaborationOf(customerOf(customerId)!)

export default [
  changes(fetchDizevSopSubmitApi, begun, { by: manager }),
  changes(fetchSummaryEditApi, { id: sopId, summary: '周末复访' }, { by: manager }),
  changes(fetchSopACorrectionApi, async (ask) => {
    const [{ fieldName, fieldId, valueId, newFieldValue }] = (await ask(fetchSopNeedFieldApi, { sopId })).data as [any]
    return { sopId, fields: [{ fieldName, fieldId, valueId, fieldValue: newFieldValue }] }
  }, { by: manager }),
  changes(fetchSopEvaluateApi, { sopId, comparisonProofId: `${visitOf(visitId)!.recordingIds[0]}-0`, evaluate: 3 }, { by: manager }),
  changes(fetchSopAIgnoredApi, { sopId }, { by: manager }),
]

export const reading = reads(
  getDizevPage,
  getDizevRate,
  fetchSopStageApi,
  fetchSopDetailV2Api,
  fetchDizevSopDetailV3Api,
  fetchServiceScoreCompareApi,
  fetchGetRhetoricComparisonCutApi,
  fetchDeeplyExploreApi,
  dizevTagKnowledgeSearch,
  dizevTagIinternetSearch,
  customerDeepExcavation,
  getImUrlApi,
  fetchDizevSopDetailApi,
  dizevSopKnowledgeExplore,
  dizevSopInternetSearch,
)
