import type { Me } from '../../account/sessions'
import type { ProfileField } from '../../customers/customerFields'
import type { Assessment } from '../assessments'
import type { AnsweredField } from '../tableAnswers'
import type { SheetField } from '@/api/assessment'
import { batchTableVisits, commitTableApi, getDescribeApi, getTableApi, postDizevMarkSpecialVisits, SPECIAL_REASON, tavoMarkSpecialVisits } from '@/api/assessment'
import { fieldKinds, textOf } from '@/utils/answers'
import { specialVisitReasons, visitStatusEnum } from '@/utils/labels/visit'
import { answer, refuse } from '../../core/http'
import { formatTimestamp } from '../../core/texts'
import { profileClasses } from '../../customers/customerFields'
import { visitStatusOf } from '../../customers/customerVisits'
import { sketchOf } from '../../portrait/portrait'
import { askApproval } from '../../visits/approvals'
import { minutesOf } from '../../visits/visits'
import { assessmentFor, assessmentOfCustomer, assessmentToFill, batchFor } from '../assessmentAccess'
import { addTableView, descriptions, drafts, mayFill, submitted } from '../assessments'
import { answerIn, isValidAnswer, questionOf, saveAnswer } from '../tableAnswers'

/** The recordings system asks about the same visits, but has its own form. */

const [VISIT, PORTRAIT, OWN, DESCRIPTION] = [1, 2, 3, 4]
const [TO_CHECK, SUBMITTED] = [1, 2]

function createFixedField(bizId: string, title: string, value: string, more: Partial<SheetField> = {}): SheetField {
  return {
    fieldId: bizId,
    metadataId: bizId,
    bizId,
    title,
    value,
    valueId: null,
    bizSource: VISIT,
    bizValueType: fieldKinds.text,
    required: 0,
    canUpdate: 0,
    ...more,
  }
}

/** The form contains only choices and texts. */
const kinds = ['one', 'several', 'text']
const sheetFields = profileClasses.flatMap(({ fields }, at) => fields
  .filter(({ kind }) => kinds.includes(kind))
  .map(field => ({ field, bizSource: at ? OWN : PORTRAIT })))

function asSheetField({ customer }: Assessment, field: ProfileField, bizSource: number): SheetField {
  const { fieldId, title, value, valueId = '', bizValueType, options, required } = questionOf(customer, field)
  return {
    fieldId,
    metadataId: fieldId,
    bizId: fieldId,
    title,
    bizSource,
    bizValueType,
    value: String(value),
    valueId: valueId!,
    options: options?.map(({ valueId, value }) => ({ name: value, value: valueId, valueId })),
    required: Number(required),
    canUpdate: 1,
  }
}

/** Users who may not fill in the table see it as submitted. */
const sheetStatus = (me: Me, { status, customer }: Assessment) => status === 0 && mayFill(me, customer) ? TO_CHECK : SUBMITTED

answer(getTableApi, ({ messageId }, me) => {
  const assessment = assessmentFor(me, messageId)
  addTableView(assessment)
  const { visit, customer } = assessment
  return {
    status: sheetStatus(me, assessment),
    audioIds: visit.recordingIds,
    fieldDataList: [
      createFixedField('visit_type', '来访状态', visit.special ? '特殊' : '正常', { required: 1, canUpdate: 1 }),
      ...visit.special ? [createFixedField('special_reason', '特殊来访原因', visit.special.specialReason, { fieldId: SPECIAL_REASON, required: 1 })] : [],
      createFixedField('customer_name', '客户', customer.name),
      createFixedField('visit_time', '来访时间', formatTimestamp(visit.startTime).slice(0, -3)),
      createFixedField('visit_stage', '到访阶段', visitStatusEnum[visitStatusOf(visit.order)]!),
      ...visit.recordingIds.length ? [createFixedField('visit_duration', '接待时长', `${minutesOf(visit)}分钟`)] : [],
      ...sheetFields.map(({ field, bizSource }) => asSheetField(assessment, field, bizSource)),
      createFixedField('description', '客户白描', descriptions.get(assessment.id) ?? sketchOf(customer), { bizSource: DESCRIPTION, canUpdate: 1 }),
    ],
  }
})

answer(batchTableVisits, ({ batchTableMessageId }, me) => batchFor(me, batchTableMessageId).map(assessment => ({
  messageId: assessment.id,
  status: sheetStatus(me, assessment),
  visitId: assessment.visit.id,
  visitTime: formatTimestamp(assessment.visit.startTime),
  customerHead: assessment.customer.avatar,
})))

/** Works like the visit's own page: a consultant needs approval to mark a visit as invalid. */
function markSpecial(me: Me, { visit }: Assessment, specialReason: string): void {
  const { effective, invalid } = specialVisitReasons
  const label = [...effective, ...invalid].find(({ label }) => label === specialReason)
  const special = { visitLabel: label?.visitLabel ?? 'effective_other', specialReason, valid: !label || effective.includes(label) }
  if (special.valid)
    visit.special = special
  else
    askApproval(visit, me.userId, special)
}

/** The next two requests contain no reason for the special visit. */
const OTHER = '其他'
answer(postDizevMarkSpecialVisits, ({ eventRecordId }, me) => {
  markSpecial(me, assessmentToFill(me, assessmentFor(me, eventRecordId)), OTHER)
  return null
})
answer(tavoMarkSpecialVisits, ({ customerId, eventRecordId }, me) => {
  markSpecial(me, assessmentToFill(me, assessmentOfCustomer(me, customerId, eventRecordId)), OTHER)
  return null
})

type Typed = Pick<SheetField, 'fieldId' | 'value' | 'valueId'>

/** This form doesn't distinguish the customer's own words from options. If the text is unchanged, the profile's answer is kept. */
function answeredIn(assessment: Assessment, { fieldId, value, valueId }: Typed): AnsweredField | undefined {
  const field = sheetFields.find(({ field }) => field.id === fieldId)?.field
  if (!field)
    return
  const stands = answerIn(assessment.customer.profile, field)
  return textOf(stands) === (value ?? '') ? { ...stands, fieldId } : { fieldId, value, valueId }
}

answer(commitTableApi, ({ messageId, fieldDataList }, me) => {
  const assessment = assessmentToFill(me, assessmentFor(me, messageId))
  const { customer, id } = assessment
  const valueOf = (id: string) => fieldDataList.find(({ fieldId }) => fieldId === id)?.value
  if (assessment.status)
    refuse('该盘客表已提交')
  const special = valueOf('visit_type') === '特殊' && (valueOf(SPECIAL_REASON) || refuse('请填写特殊来访原因'))
  const answers = fieldDataList.flatMap(field => answeredIn(assessment, field) ?? [])
  if (!answers.every(answered => isValidAnswer(customer, answered)))
    refuse('答案与选项不符')
  answers.forEach(answered => saveAnswer(customer, answered, id))
  descriptions.set(id, valueOf('description') ?? sketchOf(customer))
  if (special)
    markSpecial(me, assessment, special)
  submitted.set(id, Date.now())
  drafts.delete(id)
  return null
})

answer(getDescribeApi, ({ messageId, descList }, me) => {
  assessmentToFill(me, assessmentFor(me, messageId))
  return descList.filter(({ value }) => value).map(({ title, value }) => `${title}：${value}`).join('\n')
})
