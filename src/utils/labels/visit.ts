import type { Labels } from '../types'

/** Which visit of a customer it is, in the customer book. */
export const visitStatusEnum: Labels = { 1: '首访', 2: '复访', 3: '三访', 4: '四访', 5: '五访及以上' }
/** The same for sentences such as "客户首次到访". */
export const visitStatusTimeEnum: Labels = { 1: '首次', 2: '二次', 3: '三次', 4: '四次', 5: '五次及以上' }
/** The same on visit orders. */
export const cusStatusEnum: Labels = { 31: '首访', 32: '复访', 33: '三访', 34: '四访', 35: '五访及以上', 36: '多次到访' }

/** The state of a visit whose analysis has succeeded. */
export const ANALYSED = 2

export const visitType: Labels = { 0: '正常', 1: '特殊' }
export const salerType: Labels = { 0: '辅销', 1: '主销' }
/** The tabs with the visits that a recording can be linked to. */
export const visitSelect = { cur: '近期来访单', true: '已关联录音', false: '未关联录音' }

/** How much a visitor wants to buy: in the consultant's opinion, and together with the AI's opinion. */
export const VISITOR_ORDER_INTENTION: Labels = { 1: '无意向', 2: '一般', 3: '高意向(人工)' }
export const VISITOR_ORDER_HIGH_INTENT: Labels = { 1: '无意向', 2: '一般意向', 3: '高意向(人工)', 4: '高意向(AI)', 5: '人工和AI高意向' }
/** The same as choices of a filter. */
export const intentLevelEnumShow: Labels = { 5: '全部高意向', 4: '高意向机器', 3: '高意向人工', 2: '一般意向', 1: '无意向' }

export interface VisitReason { label: string, visitLabel: string }

/** Why a visit is special: it still counts as a visit (`effective`), or not (`invalid`). With the last reason of each list, the user can write a text. */
export const specialVisitReasons: Record<'effective' | 'invalid', VisitReason[]> = {
  effective: [
    { label: '和其他客户一批', visitLabel: 'other_customer_together' },
    { label: '参加活动', visitLabel: 'join_activity' },
    { label: '拿资料', visitLabel: 'get_information' },
    { label: '老客户', visitLabel: 'old_customer' },
    { label: '来访量大来不及接', visitLabel: 'unable_receive' },
    { label: '其他', visitLabel: 'effective_other' },
  ],
  invalid: [
    { label: '不看样板间', visitLabel: 'no_look_room' },
    { label: '借厕所', visitLabel: 'borrowing_toilet' },
    { label: '不听讲解', visitLabel: 'no_listen_explain' },
    { label: '没有算价', visitLabel: 'no_pricing_calculated' },
    { label: '竞品踩盘', visitLabel: 'competitive_review' },
    { label: '其他', visitLabel: 'invalid_other' },
  ],
}

const allReasons = Object.values(specialVisitReasons).flat()
export const specialVisitStrMap: Labels = Object.fromEntries(allReasons.map(({ label, visitLabel }) => [visitLabel, label]))
