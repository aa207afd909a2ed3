import type { CheckField, CheckTable, VisitInfo } from '@/api/assessment'
import type { TavoId } from '@/api/customerDetail'
import type { TableClient } from '@/components/assessment/tableClient'
import type { Answered, Answers, Fault } from '@/utils/answers'
import type { SkipRule } from '@/utils/answersRules'
import { computed, ref, shallowRef } from 'vue'
import { appDizevDraftTable, fetchSkipQuestionRuleApi, readForDraft } from '@/api/assessment'
import { getUserAuthorityApi } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'
import { emit } from '@/kit/events'
import { answerOf, faultOf, joinAnswers, toSubmit, withAnswers } from '@/utils/answers'
import { createSkipQuestion, getFieldValueId } from '@/utils/answersRules'
import { customerEvents } from '@/utils/eventNames'
import { isSet } from '@/utils/flag'
import { useUnsent } from './useUnsent'

/** Rights that could not be read are not refused: the server has the last word. */
async function mayOnlyView(tavoId?: TavoId): Promise<boolean> {
  const reply = tavoId ? await getUserAuthorityApi({ sourceType: 'LIST', tavoId }) : undefined
  return (reply?.data?.authority ?? 'EDIT') !== 'EDIT'
}

const titles = ['待复核字段', '空白字段', '已完善字段'] as const
/** Listed, and not to be answered. */
const CLOSED = 4

const fieldsOf = ({ checkList, emptyList, completeList }: CheckTable) => [checkList, emptyList, completeList].flatMap(list => list ?? [])

export interface Question extends CheckField { section: number }

/** How a table was opened. With `eventRecordId` drafts go to the server; without it the answers stay on the phone. */
interface Opened { client: TableClient, eventRecordId?: string, key: string }

/** One customer's assessment table: its questions, which of them are asked, and their answers until they are submitted. */
export function useCheckTable(mayAnswer: () => boolean, rights: Promise<unknown>) {
  const info = shallowRef<VisitInfo>({})
  const table = shallowRef<CheckTable>()
  const questions = shallowRef<Question[]>([])
  const asked = ref<string[]>([])
  /** Questions that only the server calls required. */
  const demanded = ref<string[]>([])
  const failure = shallowRef<unknown>()
  /** The user may see this customer, but not answer. */
  const isViewed = ref(false)
  let rules: SkipRule[] = []
  let opened: Opened | undefined
  let unsent: ReturnType<typeof useUnsent>
  /** What was answered here, be it in a draft by now or not. */
  let own: Answers = {}

  const isAsked = ({ fieldId }: Question) => asked.value.includes(fieldId)
  /** A section keeps its title even when all its questions are skipped. */
  const sections = computed(() => titles.flatMap((title, section) => {
    const own = questions.value.filter(question => question.section === section)
    return own.length ? { title, list: own.filter(isAsked) } : []
  }))
  const cards = computed(() => questions.value.filter(question => question.status !== CLOSED && isAsked(question)))

  function runRules(): void {
    const preset = table.value?.presetFieldList as Question[]
    asked.value = createSkipQuestion({ conditions: rules, getFieldValueId }).exec(questions.value, preset)
  }
  const loadRules = async () => void (rules = await fetchSkipQuestionRuleApi().catch(() => rules) ?? [])

  function build(fresh: CheckTable): void {
    const blank = fresh.emptyList ?? []
    const needed = blank.filter(({ required }) => isSet(required))
    const optional = blank.filter(({ required }) => !isSet(required))
    const lists = [fresh.checkList ?? [], [...needed, ...optional], fresh.completeList ?? []]
    const read = lists.flatMap((list, section) => list.map(field => ({ ...field, section })))
    table.value = fresh
    own = mayAnswer() ? unsent.read() : {}
    questions.value = withAnswers(read, own)
    // Answers that were complete before appear only after the user's first answer. A user who can't answer sees all of them at once.
    const open = questions.value.filter(({ section, isShow }) => section < 2 && isSet(isShow))
    asked.value = open.map(({ fieldId }) => fieldId)
    if (!mayAnswer() || Object.keys(own).length)
      runRules()
  }

  /** A table chosen later wins over answers that are still on their way. */
  async function load(next: Opened): Promise<void> {
    opened = next
    unsent = useUnsent(next.key)
    info.value = {}
    table.value = undefined
    questions.value = []
    demanded.value = []
    failure.value = undefined
    const isCurrent = () => opened === next
    try {
      const checking = Promise.all([next.client.check(), loadRules(), rights])
      checking.catch(() => {})
      const visit = await next.client.visitInfo()
      if (!succeeded(visit))
        throw visit
      const [[checked], viewed] = await Promise.all([checking, mayOnlyView(visit.data?.cusInfo?.tavoId)])
      if (!isCurrent())
        return
      isViewed.value = viewed
      info.value = visit.data ?? {}
      // Where only the customer is named, each visit has a table of its own.
      if (!next.eventRecordId)
        unsent = useUnsent(`${next.key}_${info.value.visitTime}`)
      build({ ...checked })
    }
    catch (error) {
      if (isCurrent())
        failure.value = error
    }
  }

  function answer({ fieldId }: Question, answered: Answered): void {
    questions.value = questions.value.map(question => question.fieldId === fieldId ? { ...question, ...answered } : question)
    own = { ...own, [fieldId]: answerOf(answered) }
    unsent.keep(fieldId, answered)
    runRules()
  }

  /** One after another, so that the newest is the last to arrive. */
  let sending: Promise<unknown> = Promise.resolve()
  function saveDraft(): void {
    const { eventRecordId } = opened ?? {}
    if (!eventRecordId || !table.value || !mayAnswer())
      return
    const [fields, kept, { status }] = [questions.value, unsent, table.value]
    sending = sending.then(async () => {
      // The draft before this one may have brought everything.
      const answers = kept.read()
      if (!Object.keys(answers).length)
        return
      const now = await readForDraft({ eventRecordId }).catch(() => undefined)
      // A draft would open again what a colleague has submitted since.
      if (!now || now.status !== status)
        return
      const fieldDataList = joinAnswers(fields, fieldsOf(now), answers).map(toSubmit)
      if (succeeded(await appDizevDraftTable({ eventRecordId, fieldDataList })))
        kept.sent(answers)
    })
  }

  /** The first question that keeps the table from being sent; the option "other" without words comes first. */
  function findFault(): { question: Question, fault: Fault } | undefined {
    const faults = questions.value.filter(isAsked).flatMap((question) => {
      const fault = faultOf(question)
      return fault ? [{ question, fault }] : []
    })
    return faults.find(({ fault }) => fault === 'other') ?? faults[0]
  }

  /**
   * Colleagues may answer the same table: before it is sent, the answers that they have saved are added to those given here.
   * New values that the analysis took from a recording are left out, since the user had no chance to check them here.
   * If a colleague has submitted the table, it still looks open here, and the server decides whether to take it again.
   */
  async function catchUp(): Promise<void> {
    await sending
    const before = table.value!
    const now = { ...await opened!.client.check() }
    const reviewed = questions.value.filter(({ section }) => section === 0).map(({ fieldId }) => fieldId)
    const checkList = now.checkList?.filter(({ fieldId }) => reviewed.includes(fieldId))
    questions.value = joinAnswers(questions.value, fieldsOf({ ...now, checkList }), own)
    table.value = { ...before, ...now, status: before.status }
    runRules()
  }

  /** Refused answers stay as they are, to be sent again. */
  async function submit(): Promise<boolean> {
    const reply = await opened!.client.submit(questions.value.map(toSubmit))
    if (succeeded(reply)) {
      unsent.clear()
      emit(customerEvents.UpdateCustomerList, { id: info.value.cusInfo?.tavoId })
      return true
    }
    const [, required] = /REQUIRED-([^-]*)/.exec(String(reply.code)) ?? []
    if (required) {
      await loadRules()
      runRules()
      demanded.value = [...demanded.value, required]
    }
    return false
  }

  return { info, table, isViewed, sections, cards, demanded, failure, load, answer, saveDraft, catchUp, findFault, submit }
}
