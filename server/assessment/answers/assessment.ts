import type { Customer } from '../../customers/customers'
import type { Assessment } from '../assessments'
import type { CheckField, CheckTable, KnownClass, Recall, VisitInfo } from '@/api/assessment'
import type { Answered, TableField } from '@/utils/answers'
import { appDizevDraftTable, completeTable, completeTableShare, completeTableWithOther, editFieldApi, editFieldV2Api, fetchCusVoiceAudioApi, fetchDizevTableApi, fetchSkipQuestionRuleApi, fetchWhiteDescGet, getAIrecallApi, getBatchTableVisits, getCustomerWhiteApi, getDizevCheckTable, getDizevCheckTableWithOther, improveRemind, shareToMeFlag, tableCusVisitInfo, tavoAIrecallApi, tavoCheckTableWithOther, tavoCompleteTableWithOther, tavoDizevTableApi, tavoEditFieldApi, tavoTableCusVisitInfo } from '@/api/assessment'
import { showAnswer, textOf } from '@/utils/answers'
import { dealStatusEnum } from '@/utils/labels/customer'
import { isManager, personOf } from '../../account/people'
import { card, opens, rows } from '../../chat/cards'
import { notify } from '../../chat/notify'
import { answer, refuse } from '../../core/http'
import { clock, maskedPhone } from '../../core/texts'
import { customerFor, customerToEdit, maySeeCustomer } from '../../customers/customerAccess'
import { profileClasses, profileFields } from '../../customers/customerFields'
import { visitsBy } from '../../customers/customerVisits'
import { hitsOf, LABELS, modelOf } from '../../models/models'
import { rewriting, sketchOf } from '../../portrait/portrait'
import { minutesOf } from '../../visits/visits'
import { eventFor, eventOf, toFill } from '../assessmentAccess'
import { batchOf, drafts, isSharedWith, lookAtTable, submitted } from '../assessments'
import { heardIn, recallsOf } from '../recalls'
import { answerChanges, answerIn, askedIn, fits, giveAnswer, questionOf, questionsOf, skipRules } from '../tableAnswers'

/** What every page of a table asks first. */
function visitInfo(event: Assessment): VisitInfo {
  const { customer, visit } = event
  lookAtTable(event)
  const { dizevId, id, name, phone, gender, avatar, deal, consultantId } = customer
  return {
    cusInfo: { cusId: dizevId!, tavoId: id, cusName: name, cusPhone: maskedPhone(phone), cusGender: gender === 1 ? '男' : '女', cusStatus: dealStatusEnum[deal] ?? '', cusHead: avatar },
    visitAudioIds: visit.recordingIds,
    visitTime: clock(visit.startTime),
    duration: visit.recordingIds.length ? `${minutesOf(visit)}分钟` : '',
    majorUserName: personOf(consultantId)!.name,
    beginTime: '0',
  }
}
answer(tableCusVisitInfo, ({ eventRecordId }, me) => visitInfo(eventFor(me, eventRecordId)))
answer(tavoTableCusVisitInfo, ({ customerId, eventRecordId }, me) => visitInfo(eventOf(me, customerId, eventRecordId)))

// ── The table to be checked ─────────────────────────────────────────────────

const [BLANK, DIFFERS, TO_REVIEW, DONE] = [0, 1, 2, 3]

function checkFields(event: Assessment): CheckField[] {
  const { customer, status: eventStatus } = event
  const typed = drafts.get(event.id) ?? []
  const fields = profileFields.map((field) => {
    const question = questionOf(customer, field)
    const known = Boolean(question.value)
    const heard = eventStatus ? undefined : heardIn(event, field)
    const told = heard && answerIn({ ...customer.profile, [field.key]: heard.told }, field)
    const status = told ? known && told.value !== question.value ? DIFFERS : TO_REVIEW : known ? DONE : BLANK
    return { ...question, ...!known && told, ...typed.find(({ fieldId }) => fieldId === field.id), status }
  })
  const asked = askedIn(fields)
  return fields.map(field => ({ ...field, isShow: asked.includes(field.fieldId) }))
}

function checkTable(event: Assessment): CheckTable {
  const fields = checkFields(event)
  return {
    status: event.status,
    messageId: event.messageId,
    checkList: fields.filter(({ status }) => status === DIFFERS || status === TO_REVIEW),
    emptyList: fields.filter(({ status }) => status === BLANK),
    completeList: fields.filter(({ status }) => status === DONE),
  }
}
answer(getDizevCheckTableWithOther, ({ eventRecordId }, me) => checkTable(eventFor(me, eventRecordId)))
for (const table of [tavoCheckTableWithOther, getDizevCheckTable])
  answer(table, ({ customerId, eventRecordId }, me) => checkTable(eventOf(me, customerId, eventRecordId)))

answer(fetchSkipQuestionRuleApi, () => skipRules)
answer(shareToMeFlag, ({ eventRecordId }, me) => isSharedWith(me, eventFor(me, eventRecordId).customer))
answer(getBatchTableVisits, ({ batchTableMessageId }, me) => batchOf(batchTableMessageId, me.estateId).filter(({ customer }) => maySeeCustomer(me, customer)).map(({ id, visit, customer, status }) => ({
  eventRecordId: id,
  visitId: visit.id,
  latest: true,
  status,
  customerHead: customer.avatar,
})))

// ── Filled in ───────────────────────────────────────────────────────────────

const answeredOf = ({ fieldId, value, valueId, valueStructs }: TableField) => ({ fieldId, value, valueId, valueStructs }) as TableField

answer(appDizevDraftTable, ({ eventRecordId, fieldDataList }, me) => {
  const { customer, id } = toFill(me, eventFor(me, eventRecordId))
  const stand = questionsOf(customer)
  const changed = fieldDataList.filter(typed => stand.some(own => own.fieldId === typed.fieldId && showAnswer(own) !== showAnswer({ ...own, ...answeredOf(typed) })))
  drafts.set(id, changed.map(answeredOf))
  return null
})

/** Nothing is kept of a table that is refused. */
function submit(event: Assessment, list: TableField[]): null {
  const { customer, id, status } = event
  if (status < 0)
    refuse('特殊来访无需盘客')
  const asked = askedIn(list)
  const valueOf = (key: string) => list.find(({ fieldId }) => fieldId === `tag_${key}`)?.value
  const missing = questionsOf(customer).find(({ fieldId, required }) => {
    const isDue = required || (fieldId === 'tag_downPayment' && String(valueOf('payment') ?? '').includes('贷款'))
    return isDue && asked.includes(fieldId) && !list.find(field => field.fieldId === fieldId)?.value
  })
  if (missing)
    refuse(`请填写${missing.title}`, `REQUIRED-${missing.fieldId}`)
  if (!list.every(answered => fits(customer, answered)))
    refuse('答案与选项不符')
  list.forEach(answered => giveAnswer(customer, answered, id))
  submitted.set(id, Date.now())
  drafts.delete(id)
  return null
}
answer(fetchDizevTableApi, ({ eventRecordId, fieldDataList }, me) => submit(toFill(me, eventFor(me, eventRecordId)), fieldDataList))
answer(tavoDizevTableApi, ({ customerId, eventRecordId, fieldDataList }, me) => submit(toFill(me, eventOf(me, customerId, eventRecordId)), fieldDataList))

function save(customer: Customer, answered: Answered & { fieldId: string }, eventId?: string): null {
  if (!fits(customer, answered))
    refuse('答案与选项不符')
  giveAnswer(customer, answered, eventId)
  return null
}
answer(editFieldApi, ({ eventRecordId, ...answered }, me) => save(customerToEdit(me, eventFor(me, eventRecordId).customer.id), answered, eventRecordId))
for (const edit of [editFieldV2Api, tavoEditFieldApi])
  answer(edit, ({ customerId, eventRecordId, ...answered }, me) => save(customerToEdit(me, customerId), answered, eventRecordId))

answer(improveRemind, ({ eventRecordId }, me) => {
  const { customer, visit, id } = eventFor(me, eventRecordId)
  if (!isManager(me, customer.estateId))
    refuse('没有提醒的权限')
  notify([personOf(customer.consultantId)!], card(2, '请完善盘客表', rows({ 客户: customer.name, 来访时间: clock(visit.startTime), 提醒人: me.person.name }), [opens('去完善', '/plapp-beta/collect-cus-info/index', { eventRecordId: id })], customer.estateId))
  return null
})

// ── What is known ───────────────────────────────────────────────────────────

const [NEW, HEARD] = [1, 2]

function known(event: Assessment): { classList: KnownClass[] } {
  const { customer } = event
  const asked = askedIn(questionsOf(customer))
  return {
    classList: profileClasses.map(({ id, name, fields }) => ({
      classId: id,
      className: name,
      fieldList: fields.map((field) => {
        const question = questionOf(customer, field)
        const heard = heardIn(event, field)
        const change = answerChanges.find(({ customerId, fieldId, eventId }) => customerId === customer.id && fieldId === field.id && eventId === event.id)
        const isNew = change && !change.before.value
        return {
          ...question,
          isShow: asked.includes(field.id),
          tags: [...isNew ? [NEW] : [], ...heard && textOf(answerIn({ ...customer.profile, [field.key]: heard.told }, field)) === question.value ? [HEARD] : []],
          ...change && !isNew && { oldValue: String(change.before.value), oldValueStructs: change.before.valueStructs ?? [] },
        }
      }),
    })),
  }
}
answer(completeTableWithOther, ({ eventRecordId }, me) => known(eventFor(me, eventRecordId)))
for (const table of [tavoCompleteTableWithOther, completeTable])
  answer(table, ({ customerId, eventRecordId }, me) => known(eventOf(me, customerId, eventRecordId)))
answer(completeTableShare, ({ eventRecordId }, me) => questionsOf(eventFor(me, eventRecordId).customer).filter(({ value }) => value).map(field => ({ title: field.title, value: showAnswer(field) })))

const recalls = (event: Assessment, fieldId: string): Recall[] => recallsOf(event, profileFields.find(({ id }) => id === fieldId) ?? refuse('没有该字段'))
answer(getAIrecallApi, ({ eventRecordId, fieldId }, me) => recalls(eventFor(me, eventRecordId), fieldId))
answer(tavoAIrecallApi, ({ customerId, eventRecordId, fieldId }, me) => recalls(eventOf(me, customerId, eventRecordId), fieldId))

answer(fetchCusVoiceAudioApi, ({ customerId }, me) => visitsBy(customerFor(me, customerId)).flatMap(({ recordingIds }) => recordingIds).map(audioId => ({
  audioId,
  hitItemList: hitsOf(audioId).filter(({ modelId }) => modelOf(modelId)?.modelCategory === LABELS).map(({ beginTime, speechId, speechName }) => ({ beginTime, speechList: [{ speechId, speechName }] })),
})))

// ── The model's description ─────────────────────────────────────────────────

const WRITING_MS = 5000

answer(fetchWhiteDescGet, ({ cusId }, me) => {
  const customer = customerFor(me, cusId)
  return { textFragments: (rewriting.get(customer.id) ?? 0) > Date.now() ? null : sketchOf(customer).split('\n') }
})
answer(getCustomerWhiteApi, ({ eventRecordId }, me) => {
  rewriting.set(customerToEdit(me, eventFor(me, eventRecordId).customer.id).id, Date.now() + WRITING_MS)
  return null
})
