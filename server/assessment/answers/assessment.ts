import type { Customer } from '../../customers/customers'
import type { Assessment } from '../assessments'
import type { AnsweredField } from '../tableAnswers'
import type { CheckField, CheckTable, KnownClass, VisitInfo } from '@/api/assessment'
import type { FieldAnswer, TableField } from '@/utils/answers'
import {
  appDizevDraftTable,
  completeTable,
  completeTableShare,
  completeTableWithOther,
  editFieldApi,
  editFieldV2Api,
  fetchCusVoiceAudioApi,
  fetchDizevTableApi,
  fetchSkipQuestionRuleApi,
  fetchWhiteDescGet,
  getAIrecallApi,
  getBatchTableVisits,
  getCustomerWhiteApi,
  getDizevCheckTable,
  getDizevCheckTableWithOther,
  improveRemind,
  shareToMeFlag,
  tableCusVisitInfo,
  tavoAIrecallApi,
  tavoCheckTableWithOther,
  tavoCompleteTableWithOther,
  tavoDizevTableApi,
  tavoEditFieldApi,
  tavoTableCusVisitInfo,
} from '@/api/assessment'
import { formatAnswer, textOf } from '@/utils/answers'
import { dealStatusEnum } from '@/utils/labels/customer'
import { isManager, personOf } from '../../account/people'
import { card, openButton, rows } from '../../chat/cards'
import { notify } from '../../chat/notify'
import { answer, refuse } from '../../core/http'
import { formatTimestamp, maskedPhone } from '../../core/texts'
import { customerFor, customerToEdit } from '../../customers/customerAccess'
import { profileClasses, profileFields } from '../../customers/customerFields'
import { recordingIdsBy } from '../../customers/customerVisits'
import { labelHitsOf } from '../../models/models'
import { rewriting, sketchOf } from '../../portrait/portrait'
import { minutesOf } from '../../visits/visits'
import { assessmentFor, assessmentOfCustomer, assessmentToFill, batchFor, requireField } from '../assessmentAccess'
import { addTableView, drafts, isSharedWith, submitted } from '../assessments'
import { answerFromEvidence, recallsOf } from '../recalls'
import { answerChanges, askedFieldIds, isValidAnswer, questionOf, questionsOf, replaceAnswer, saveAnswer, skipRules } from '../tableAnswers'

/** Pages with an assessment table request this when they open, so it counts as a view of the table. */
function visitInfo(assessment: Assessment): VisitInfo {
  const { customer, visit } = assessment
  addTableView(assessment)
  const { dizevId, id, name, phone, gender, avatar, deal, consultantId } = customer
  return {
    cusInfo: {
      cusId: dizevId!,
      tavoId: id,
      cusName: name,
      cusPhone: maskedPhone(phone),
      cusGender: gender === 1 ? '男' : '女',
      cusStatus: dealStatusEnum[deal] ?? '',
      cusHead: avatar,
    },
    visitAudioIds: visit.recordingIds,
    visitTime: formatTimestamp(visit.startTime),
    duration: visit.recordingIds.length ? `${minutesOf(visit)}分钟` : '',
    majorUserName: personOf(consultantId)!.name,
    beginTime: '0',
  }
}
answer(tableCusVisitInfo, ({ eventRecordId }, me) => visitInfo(assessmentFor(me, eventRecordId)))
answer(tavoTableCusVisitInfo, ({ customerId, eventRecordId }, me) => visitInfo(assessmentOfCustomer(me, customerId, eventRecordId)))

// ── The table to be checked ─────────────────────────────────────────────────

const [BLANK, DIFFERS, TO_REVIEW, DONE] = [0, 1, 2, 3]

/** Compares the answer in the customer book with the one that the recording gives. */
function stateOf({ value }: FieldAnswer, heardAnswer?: FieldAnswer): number {
  if (!heardAnswer)
    return value ? DONE : BLANK
  return value && value !== heardAnswer.value ? DIFFERS : TO_REVIEW
}

function checkFields(assessment: Assessment, typed = drafts.get(assessment.id) ?? []): CheckField[] {
  const { customer, status: assessmentStatus } = assessment
  const fields = profileFields.map((field) => {
    const question = questionOf(customer, field)
    const heardAnswer = assessmentStatus ? undefined : answerFromEvidence(assessment, field)
    const answer = typed.find(({ fieldId }) => fieldId === field.id) ?? (question.value ? undefined : heardAnswer)
    return { ...question, ...answer, status: stateOf(question, heardAnswer) }
  })
  const askedIds = askedFieldIds(fields)
  return fields.map(field => ({ ...field, isShow: askedIds.includes(field.fieldId) }))
}

function checkTable(assessment: Assessment): CheckTable {
  const fields = checkFields(assessment)
  return {
    status: assessment.status,
    messageId: assessment.messageId,
    checkList: fields.filter(({ status }) => status === DIFFERS || status === TO_REVIEW),
    emptyList: fields.filter(({ status }) => status === BLANK),
    completeList: fields.filter(({ status }) => status === DONE),
  }
}
answer(getDizevCheckTableWithOther, ({ eventRecordId }, me) => checkTable(assessmentFor(me, eventRecordId)))
for (const table of [tavoCheckTableWithOther, getDizevCheckTable])
  answer(table, ({ customerId, eventRecordId }, me) => checkTable(assessmentOfCustomer(me, customerId, eventRecordId)))

answer(fetchSkipQuestionRuleApi, () => skipRules)
answer(shareToMeFlag, ({ eventRecordId }, me) => isSharedWith(me, assessmentFor(me, eventRecordId).customer))
answer(getBatchTableVisits, ({ batchTableMessageId }, me) => batchFor(me, batchTableMessageId).map(({ id, visit, customer, status }) => ({
  eventRecordId: id,
  visitId: visit.id,
  latest: true,
  status,
  customerHead: customer.avatar,
})))

// ── Filling in the table ────────────────────────────────────────────────────

const answeredOf = ({ fieldId, value, valueId, valueStructs }: TableField) => ({ fieldId, value, valueId, valueStructs }) as TableField

/** The order in which options were chosen doesn't matter. */
const serializeOptions = ({ valueStructs }: FieldAnswer) => valueStructs?.map(({ value }) => value).sort().join()

answer(appDizevDraftTable, ({ eventRecordId, fieldDataList }, me) => {
  const assessment = assessmentToFill(me, assessmentFor(me, eventRecordId))
  // The server keeps no draft of a submitted table: what colleagues add to it stays on their phone until they submit it, too.
  if (assessment.status)
    refuse('该盘客表已提交')
  // Drafts contain only what the user changed. Removing an answer that a recording suggested is a change, too.
  const untouched = checkFields(assessment, [])
  const isChanged = (typed: TableField) => {
    const field = untouched.find(({ fieldId }) => fieldId === typed.fieldId)
    return field && serializeOptions(field) !== serializeOptions(typed)
  }
  drafts.set(assessment.id, fieldDataList.map(answeredOf).filter(isChanged))
  return null
})

/** If the table is refused, none of its answers is saved. */
function submit(assessment: Assessment, list: TableField[]): null {
  const { customer, id, status } = assessment
  if (status < 0)
    refuse('特殊来访无需盘客')
  const askedIds = askedFieldIds(list)
  const valueOf = (id: string) => list.find(({ fieldId }) => fieldId === id)?.value
  const takesLoan = String(valueOf('tag_payment') ?? '').includes('贷款')
  const missing = questionsOf(customer).find(({ fieldId, required }) => {
    const isDue = required || (fieldId === 'tag_downPayment' && takesLoan)
    return isDue && askedIds.includes(fieldId) && !valueOf(fieldId)
  })
  if (missing)
    refuse(`请填写${missing.title}`, `REQUIRED-${missing.fieldId}`)
  if (!list.every(answered => isValidAnswer(customer, answered)))
    refuse('答案与选项不符')
  list.filter(({ fieldId }) => askedIds.includes(fieldId)).forEach(answered => saveAnswer(customer, answered, id))
  submitted.set(id, Date.now())
  drafts.delete(id)
  return null
}
answer(fetchDizevTableApi, ({ eventRecordId, fieldDataList }, me) => {
  const assessment = assessmentToFill(me, assessmentFor(me, eventRecordId))
  return submit(assessment, fieldDataList)
})
answer(tavoDizevTableApi, ({ customerId, eventRecordId, fieldDataList }, me) => {
  const assessment = assessmentToFill(me, assessmentOfCustomer(me, customerId, eventRecordId))
  return submit(assessment, fieldDataList)
})

function save(customer: Customer, answered: AnsweredField, eventId?: string): null {
  if (!isValidAnswer(customer, answered))
    refuse('答案与选项不符')
  replaceAnswer(customer, answered, eventId)
  return null
}
answer(editFieldApi, ({ eventRecordId, ...answered }, me) => {
  const { customer } = assessmentFor(me, eventRecordId)
  return save(customerToEdit(me, customer.id), answered, eventRecordId)
})
for (const edit of [editFieldV2Api, tavoEditFieldApi])
  answer(edit, ({ customerId, eventRecordId, ...answered }, me) => save(customerToEdit(me, customerId), answered, eventRecordId))

answer(improveRemind, ({ eventRecordId }, me) => {
  const { customer, visit, id, status } = assessmentFor(me, eventRecordId)
  if (!isManager(me, customer.estateId))
    refuse('没有提醒的权限')
  if (status)
    refuse('该盘客表无需完善')
  const about = rows({ 客户: customer.name, 来访时间: formatTimestamp(visit.startTime), 提醒人: me.person.name })
  const button = openButton('去完善', '/plapp-beta/collect-cus-info/index', { eventRecordId: id })
  notify([personOf(customer.consultantId)!], card(2, '请完善盘客表', about, [button], customer.estateId))
  return null
})

// ── What is known ───────────────────────────────────────────────────────────

const [NEW, HEARD] = [1, 2]

function knownAnswersOf(assessment: Assessment): { classList: KnownClass[] } {
  const { customer } = assessment
  const askedIds = askedFieldIds(questionsOf(customer))
  const changes = answerChanges.filter(({ customerId, eventId }) => customerId === customer.id && eventId === assessment.id)
  return {
    classList: profileClasses.map(({ id, name, fields }) => ({
      classId: id,
      className: name,
      fieldList: fields.map((field) => {
        const question = questionOf(customer, field)
        const heardAnswer = answerFromEvidence(assessment, field)
        const isHeard = heardAnswer && textOf(heardAnswer) === question.value
        const first = changes.find(({ fieldId }) => fieldId === field.id)?.before
        // An answer that was changed and then changed back counts as unchanged.
        const before = first && serializeOptions(first) !== serializeOptions(question) ? first : undefined
        const isNew = before && !before.value
        return {
          ...question,
          isShow: askedIds.includes(field.id),
          tags: [...isNew ? [NEW] : [], ...isHeard ? [HEARD] : []],
          ...before && !isNew && { oldValue: String(before.value), oldValueStructs: before.valueStructs ?? [] },
        }
      }),
    })),
  }
}
answer(completeTableWithOther, ({ eventRecordId }, me) => knownAnswersOf(assessmentFor(me, eventRecordId)))
for (const table of [tavoCompleteTableWithOther, completeTable])
  answer(table, ({ customerId, eventRecordId }, me) => knownAnswersOf(assessmentOfCustomer(me, customerId, eventRecordId)))
answer(completeTableShare, ({ eventRecordId }, me) => {
  const answered = questionsOf(assessmentFor(me, eventRecordId).customer).filter(({ value }) => value)
  return answered.map(field => ({ title: field.title, value: formatAnswer(field) }))
})

answer(getAIrecallApi, ({ eventRecordId, fieldId }, me) => recallsOf(assessmentFor(me, eventRecordId), requireField(fieldId)))
answer(tavoAIrecallApi, ({ customerId, eventRecordId, fieldId }, me) => {
  const assessment = assessmentOfCustomer(me, customerId, eventRecordId)
  return recallsOf(assessment, requireField(fieldId))
})

answer(fetchCusVoiceAudioApi, ({ customerId }, me) => {
  const audioIds = recordingIdsBy(customerFor(me, customerId))
  return audioIds.map(audioId => ({
    audioId,
    hitItemList: labelHitsOf(audioId).map(({ beginTime, speechId, speechName }) => ({
      beginTime,
      speechList: [{ speechId, speechName }],
    })),
  }))
})

// ── The model's description ─────────────────────────────────────────────────

const WRITING_MS = 5000

answer(fetchWhiteDescGet, ({ cusId }, me) => {
  const customer = customerFor(me, cusId)
  return { textFragments: (rewriting.get(customer.id) ?? 0) > Date.now() ? null : sketchOf(customer).split('\n') }
})
answer(getCustomerWhiteApi, ({ eventRecordId }, me) => {
  const { customer } = assessmentFor(me, eventRecordId)
  rewriting.set(customerToEdit(me, customer.id).id, Date.now() + WRITING_MS)
  return null
})
