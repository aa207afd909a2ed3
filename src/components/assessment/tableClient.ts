import type { CheckTable, FieldEdit, KnownClass, Recall, VisitInfo } from '@/api/assessment'
import type { Envelope } from '@/api/endpoint'
import type { TableField } from '@/utils/answers'
import {
  completeTableWithOther,
  editFieldApi,
  editFieldV2Api,
  fetchDizevTableApi,
  getAIrecallApi,
  getDizevCheckTableWithOther,
  tableCusVisitInfo,
  tavoAIrecallApi,
  tavoCheckTableWithOther,
  tavoCompleteTableWithOther,
  tavoDizevTableApi,
  tavoTableCusVisitInfo,
} from '@/api/assessment'
import { customReport } from '@/pl-base/track'

/** The requests for one assessment table. */
export interface TableClient {
  visitInfo: () => Promise<Envelope<VisitInfo>>
  loadTable: () => Promise<CheckTable>
  submit: (fieldDataList: TableField[]) => Promise<Envelope<null>>
  loadKnown: () => Promise<{ classList?: KnownClass[] }>
  save: (edit: FieldEdit) => Promise<null>
  recall: (fieldId: string) => Promise<Recall[]>
}

const reportSubmission = () => customReport('button_click', { button_title: '销售顾问提交盘客表' })

/** The table of one visit. */
export function tableOfEvent(eventRecordId: string): TableClient {
  return {
    visitInfo: () => tableCusVisitInfo({ eventRecordId }),
    loadTable: () => getDizevCheckTableWithOther({ eventRecordId }),
    submit: (fieldDataList) => {
      reportSubmission()
      return fetchDizevTableApi({ eventRecordId, fieldDataList })
    },
    loadKnown: () => completeTableWithOther({ eventRecordId }),
    save: edit => editFieldApi({ eventRecordId, ...edit }),
    recall: fieldId => getAIrecallApi({ eventRecordId, fieldId }),
  }
}

interface OfCustomer { customerId: string, eventRecordId?: string, eventId?: string }

/** A customer's table, as it is opened from outside. `eventId` only says which visit is shown. */
export function tableOfCustomer({ customerId, eventRecordId, eventId }: OfCustomer): TableClient {
  const ids = { customerId, eventRecordId }
  return {
    visitInfo: () => eventId ? tableCusVisitInfo({ eventRecordId: eventId }) : tavoTableCusVisitInfo(ids),
    loadTable: () => tavoCheckTableWithOther(ids),
    submit: (fieldDataList) => {
      reportSubmission()
      return tavoDizevTableApi({ ...ids, fieldDataList })
    },
    loadKnown: () => tavoCompleteTableWithOther(ids),
    save: edit => editFieldV2Api({ ...ids, ...edit }),
    recall: fieldId => tavoAIrecallApi({ ...ids, fieldId }),
  }
}
