import type { Picture } from './account'
import type { DizevId, TavoId } from './customerDetail'
import type { FieldAnswer, TableField, ValueStruct } from '@/utils/answers'
import type { SkipRule } from '@/utils/answersRules'
import { service } from './endpoint'
import { services } from './services'

/** A visit after which the customer's table is to be checked. */
interface OfEvent { eventRecordId: string }
/** Other requests name the customer, and may name the visit too. */
export interface OfCustomer { customerId: TavoId | DizevId, eventRecordId?: string }

export interface VisitInfo {
  cusInfo?: {
    cusId: DizevId
    tavoId?: TavoId
    cusName: string
    cusPhone: string
    cusGender?: string
    cusStatus?: string
    cusHead?: Picture
  }
  visitAudioIds?: string[]
  visitTime?: string
  duration?: string
  majorUserName?: string
  beginTime?: string
}

/** A question of the table. `status`: 0 blank, 1 the recording gives another answer, 2 to be reviewed, 3 done, 4 can't be answered. */
export interface CheckField extends TableField { status: number, isShow: boolean }

export interface CheckTable {
  /** Other than 0: submitted. */
  status?: number
  /** The id of the batch of tables to which this one belongs. */
  messageId?: string
  checkList?: CheckField[]
  emptyList?: CheckField[]
  completeList?: CheckField[]
  /** Answers outside the table that its rules can use. */
  presetFieldList?: TableField[]
}

/** A question as the portrait shows it. */
export interface KnownField extends TableField {
  /** 1 new, 2 given by the model. */
  tags?: number[]
  isShow: boolean
  /** The answer before it changed. */
  oldValue?: string
  oldValueStructs?: ValueStruct[]
}
export interface KnownClass { classId: string, className?: string, fieldList: KnownField[] }

/** The answer that one source gives to a question. */
export interface Recall extends FieldAnswer {
  fieldId: string
  priorityCode: 'GPT' | 'AI_AUXILIARY_PORTRAIT' | 'DIALOGUE' | 'LAST_DIZEV' | (string & {})
  priorityName: string
  textFragment?: string
  /** The place in the recording where the model found the answer. Some servers send it as `gpt`, others as `aiPortrait`. */
  gpt?: { audioId: string, beginTime: number }
  aiPortrait?: { audioId: string, beginTime: number }
  dialogue?: { fileId?: string, speechId?: string, speechName?: string }
}

/** One customer of a batch. */
export interface BatchEntry { eventRecordId: string, visitId: string, latest: boolean, status: number, customerHead?: Picture }

export type FieldEdit = ReturnType<typeof import('@/utils/answers').toSave>

const { get, post, whole } = service(services.DIZEV)

// ── By the event ────────────────────────────────────────────────────────────

export const tableCusVisitInfo = whole.post<OfEvent, VisitInfo>('/app/dizev/tableCusVisitInfo')
export const getDizevCheckTableWithOther = get<OfEvent, CheckTable>('/app/dizev/v2/check-table')
/** The same, called before a draft is saved. The user need not know when a draft fails, so there is no toast. */
export const readForDraft = get<OfEvent, CheckTable>('/app/dizev/v2/check-table', { toast: 'none' })
export const fetchDizevTableApi = whole.post<OfEvent & { fieldDataList: TableField[] }, null>('/app/dizev/table')
export const completeTableWithOther = get<OfEvent, { classList?: KnownClass[] }>('/app/dizev/v2/complete-table')
export const editFieldApi = post<OfEvent & FieldEdit, null>('/app/dizev/table/field')
/** Marks the visit as special: it needs no table. */
export const postDizevMarkSpecialVisits = post<OfEvent, null>('/app/dizev/mark-special-visits')
export const getAIrecallApi = get<OfEvent & { fieldId: string }, Recall[]>('/app/dizev/ai-assisted-recall', { toast: 'none' })

/** Saves answers that were not submitted yet, without a toast if that fails. It does not wait for a change of project, which may begin when the user closes the table. */
export const appDizevDraftTable = whole.post<OfEvent & { fieldDataList: TableField[] }, null>('/app/dizev/draftTable', { toast: 'none', anywhere: true, inTurn: true })
/** Whether the table was shared with the user to be filled in. */
export const shareToMeFlag = get<OfEvent, boolean>('/app/dizev/share-to-me-flag', { toast: 'none' })
export const improveRemind = get<OfEvent, null>('/app/dizev/im/push/improveRemind')
export const completeTableShare = get<OfEvent, { title: string, value?: string }[]>('/app/dizev/tavo/complete-table/share')
export const getBatchTableVisits = get<{ batchTableMessageId: string }, BatchEntry[]>('/app/dizev/batchTable/visits')
export const fetchSkipQuestionRuleApi = get<undefined, SkipRule[]>('/app/dizev/field/show-rule')

// ── By the customer ─────────────────────────────────────────────────────────

export const tavoTableCusVisitInfo = whole.post<OfCustomer, VisitInfo>('/app/dizev/tavo/tableCusVisitInfo', { toast: 'none' })
export const tavoCheckTableWithOther = get<OfCustomer, CheckTable>('/app/dizev/v2/tavo/check-table')
export const tavoDizevTableApi = whole.post<OfCustomer & { fieldDataList: TableField[] }, null>('/app/dizev/tavo/table')
export const tavoCompleteTableWithOther = get<OfCustomer, { classList?: KnownClass[] }>('/app/dizev/v2/tavo/complete-table')
export const editFieldV2Api = post<OfCustomer & FieldEdit, null>('/app/dizev/tavo/v2/table/field', { changesCustomer: 'customerId' })
export const tavoAIrecallApi = get<OfCustomer & { fieldId: string }, Recall[]>('/app/dizev/tavo/ai-assisted-recall', { toast: 'none' })
export const tavoMarkSpecialVisits = post<OfCustomer, null>('/app/dizev/tavo/mark-special-visits')

/** The same at their old addresses, for older versions of the app. */
export const getDizevCheckTable = get<OfCustomer, CheckTable>('/app/dizev/tavo/check-table')
export const completeTable = get<OfCustomer, { classList?: KnownClass[] }>('/app/dizev/tavo/complete-table')
export const tavoEditFieldApi = post<OfCustomer & FieldEdit, null>('/app/dizev/tavo/table/field', { changesCustomer: 'customerId' })

/** The talk points that the customer mentioned in each recording. */
export const fetchCusVoiceAudioApi = service(services.DEFAULT).post<{ customerId: string }, { audioId: string, hitItemList: { beginTime: number, speechList: { speechName: string, speechId: string }[] }[] }[]>('/audio/customer/nlp/value:hitList')

// ── The model's description ─────────────────────────────────────────────────

/** Null while it is being written. */
export const fetchWhiteDescGet = get<{ cusId: DizevId }, { textFragments: string[] | null }>('/white/desc/get')
export const getCustomerWhiteApi = get<OfEvent, null>('/white/desc/regenerate')

// ── Tables of the recordings system ─────────────────────────────────────────

/** The id of the field for the reason why a visit is special. */
export const SPECIAL_REASON = '301241199606366201'

/** `bizSource`: 1 the visit, 2 the portrait, 3 own questions, 4 the description. */
export interface SheetField {
  fieldId: string
  metadataId: string
  bizId: string
  title: string
  bizSource: number
  bizValueType: number
  value: string | null
  valueId: string | null
  /** The `valueId` of an answer holds the `value` of each chosen option. */
  options?: { name: string, value: string, valueId: string }[]
  required: number
  canUpdate: number
}
/** `status`: 1 to be checked, 2 submitted. */
export interface Sheet { status?: number, audioIds?: string[], fieldDataList?: SheetField[] }
export interface SheetEntry { messageId: string, status: number, visitId: string, visitTime: string, customerHead?: Picture }
interface OfMessage { messageId: string }

const voice = service(services.DEFAULT)
export const getTableApi = voice.get<OfMessage, Sheet>('/app/dizev/table')
export const batchTableVisits = voice.get<{ batchTableMessageId: string }, SheetEntry[]>('/app/dizev/batchTable/visits')
export const commitTableApi = voice.post<OfMessage & { fieldDataList: Pick<SheetField, 'fieldId' | 'bizSource' | 'valueId' | 'value'>[] }, null>('/app/dizev/table')
export const getDescribeApi = voice.post<OfMessage & { descList: Pick<SheetField, 'title' | 'value'>[] }, string>('/app/dizev/describe')
