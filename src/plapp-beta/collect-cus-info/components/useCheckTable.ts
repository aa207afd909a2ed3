import type { CheckField, CheckTable, VisitInfo } from '@/api/assessment'
import type { TavoId } from '@/api/customerDetail'
import type { TableClient } from '@/components/assessment/tableClient'
import type { AnswerError, Answers, FieldAnswer } from '@/utils/answers'
import type { SkipRule } from '@/utils/answersRules'
import { computed, ref, shallowRef } from 'vue'
import { appDizevDraftTable, fetchSkipQuestionRuleApi, readForDraft } from '@/api/assessment'
import { getUserAuthorityApi } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'
import { emit } from '@/kit/events'
import { answerOf, mergeAnswers, toSubmit, validateAnswer, withAnswers } from '@/utils/answers'
import { createSkipQuestion, getFieldValueId } from '@/utils/answersRules'
import { customerEvents } from '@/utils/eventNames'
import { isTrue } from '@/utils/flag'
import { useUnsent } from './useUnsent'

/** If the rights can't be read, the user may edit: the server checks the rights anyway. */
async function mayOnlyView(tavoId?: TavoId): Promise<boolean> {
  const reply = tavoId ? await getUserAuthorityApi({ sourceType: 'LIST', tavoId }) : undefined
  return (reply?.data?.authority ?? 'EDIT') !== 'EDIT'
}

const titles = ['待复核字段', '空白字段', '已完善字段'] as const
/** The status of questions that are listed, but can't be answered. */
const CLOSED = 4

const fieldsOf = ({ checkList, emptyList, completeList }: CheckTable) => [checkList, emptyList, completeList].flatMap(list => list ?? [])

export interface Question extends CheckField { section: number }

/** Where a table comes from. With `eventRecordId`, drafts are sent to the server. Without it, the answers stay on the phone. */
interface TableSource { client: TableClient, eventRecordId?: string, key: string }

/** One customer's assessment table: its questions, which of them are asked, and their answers until they are submitted. */
export function useCheckTable(mayAnswer: () => boolean, rightsLoaded: Promise<unknown>) {
  const info = shallowRef<VisitInfo>({})
  const table = shallowRef<CheckTable>()
  const questions = shallowRef<Question[]>([])
  const askedIds = ref<string[]>([])
  const serverRequiredIds = ref<string[]>([])
  const failure = shallowRef<unknown>()
  const isViewOnly = ref(false)
  let rules: SkipRule[] = []
  let currentSource: TableSource | undefined
  let unsent: ReturnType<typeof useUnsent>
  /** The user's own answers, whether a draft has saved them or not. */
  let localAnswers: Answers = {}

  const isAsked = ({ fieldId }: Question) => askedIds.value.includes(fieldId)
  /** A section keeps its title even when all its questions are skipped. */
  const sections = computed(() => titles.flatMap((title, section) => {
    const sectionQuestions = questions.value.filter(question => question.section === section)
    return sectionQuestions.length ? { title, list: sectionQuestions.filter(isAsked) } : []
  }))
  const cards = computed(() => questions.value.filter(question => question.status !== CLOSED && isAsked(question)))

  function runRules(): void {
    const preset = table.value?.presetFieldList as Question[]
    askedIds.value = createSkipQuestion({ conditions: rules, getFieldValueId }).exec(questions.value, preset)
  }
  const loadRules = async () => void (rules = await fetchSkipQuestionRuleApi().catch(() => rules) ?? [])

  function setTable(fresh: CheckTable): void {
    const blank = fresh.emptyList ?? []
    const needed = blank.filter(({ required }) => isTrue(required))
    const optional = blank.filter(({ required }) => !isTrue(required))
    const lists = [fresh.checkList ?? [], [...needed, ...optional], fresh.completeList ?? []]
    const read = lists.flatMap((list, section) => list.map(field => ({ ...field, section })))
    table.value = fresh
    localAnswers = mayAnswer() ? unsent.read() : {}
    questions.value = withAnswers(read, localAnswers)
    // Answers that were complete before appear only after the user's first answer. A user who can't answer sees all of them at once.
    const open = questions.value.filter(({ section, isShow }) => section < 2 && isTrue(isShow))
    askedIds.value = open.map(({ fieldId }) => fieldId)
    if (!mayAnswer() || Object.keys(localAnswers).length)
      runRules()
  }

  /** If the user chooses another table meanwhile, the server's answers for this one are ignored. */
  async function load(next: TableSource): Promise<void> {
    currentSource = next
    unsent = useUnsent(next.key)
    info.value = {}
    table.value = undefined
    questions.value = []
    serverRequiredIds.value = []
    failure.value = undefined
    const isCurrent = () => currentSource === next
    try {
      const checking = Promise.all([next.client.loadTable(), loadRules(), rightsLoaded])
      checking.catch(() => {})
      const visit = await next.client.visitInfo()
      if (!succeeded(visit))
        throw visit
      const [[checked], viewed] = await Promise.all([checking, mayOnlyView(visit.data?.cusInfo?.tavoId)])
      if (!isCurrent())
        return
      isViewOnly.value = viewed
      info.value = visit.data ?? {}
      // Without `eventRecordId`, the key names only the customer. The time keeps the answers of different visits apart.
      if (!next.eventRecordId)
        unsent = useUnsent(`${next.key}_${info.value.visitTime}`)
      setTable({ ...checked })
    }
    catch (error) {
      if (isCurrent())
        failure.value = error
    }
  }

  function answer({ fieldId }: Question, answered: FieldAnswer): void {
    questions.value = questions.value.map(question => question.fieldId === fieldId ? { ...question, ...answered } : question)
    localAnswers = { ...localAnswers, [fieldId]: answerOf(answered) }
    unsent.keep(fieldId, answered)
    runRules()
  }

  /** Drafts are sent one after another, so that the newest arrives last. */
  let sending: Promise<unknown> = Promise.resolve()
  function saveDraft(): void {
    const { eventRecordId } = currentSource ?? {}
    if (!eventRecordId || !table.value || !mayAnswer())
      return
    const [fields, kept, { status }] = [questions.value, unsent, table.value]
    sending = sending.then(async () => {
      // The previous draft may have saved everything already.
      const answers = kept.read()
      if (!Object.keys(answers).length)
        return
      const now = await readForDraft({ eventRecordId }).catch(() => undefined)
      // If a colleague has submitted the table meanwhile, a draft would open it again.
      if (!now || now.status !== status)
        return
      const fieldDataList = mergeAnswers(fields, fieldsOf(now), answers).map(toSubmit)
      if (succeeded(await appDizevDraftTable({ eventRecordId, fieldDataList })))
        kept.markSent(answers)
    })
  }

  /** The first question that keeps the table from being submitted. An option "other" without text comes before all other faults. */
  function findFault(): { question: Question, fault: AnswerError } | undefined {
    const faults = questions.value.filter(isAsked).flatMap((question) => {
      const fault = validateAnswer(question)
      return fault ? [{ question, fault }] : []
    })
    return faults.find(({ fault }) => fault === 'other') ?? faults[0]
  }

  /**
   * Colleagues may answer the same table. So the answers that they have saved are added before the user submits the table.
   * New values that the analysis took from a recording are left out, since the user has not checked them.
   * If a colleague has submitted the table, it still looks open on this phone, and the server decides whether to accept it again.
   */
  async function mergeUpdates(): Promise<void> {
    await sending
    const before = table.value!
    const now = { ...await currentSource!.client.loadTable() }
    const reviewed = questions.value.filter(({ section }) => section === 0).map(({ fieldId }) => fieldId)
    const checkList = now.checkList?.filter(({ fieldId }) => reviewed.includes(fieldId))
    questions.value = mergeAnswers(questions.value, fieldsOf({ ...now, checkList }), localAnswers)
    table.value = { ...before, ...now, status: before.status }
    runRules()
  }

  /** If the server refuses the answers, they stay as they are, so that the user can submit them again. */
  async function submit(): Promise<boolean> {
    const reply = await currentSource!.client.submit(questions.value.map(toSubmit))
    if (succeeded(reply)) {
      unsent.clear()
      emit(customerEvents.UpdateCustomerList, { id: info.value.cusInfo?.tavoId })
      return true
    }
    const [, required] = /REQUIRED-([^-]*)/.exec(String(reply.code)) ?? []
    if (required) {
      await loadRules()
      runRules()
      serverRequiredIds.value = [...serverRequiredIds.value, required]
    }
    return false
  }

  return { info, table, isViewOnly, sections, cards, serverRequiredIds, failure, load, answer, saveDraft, mergeUpdates, findFault, submit }
}
