import type { Labels } from '../types'
import { dealStatusEnum } from './customer'

/** In the order of the tabs that choose the period. */
export const dateTypeEnum = ['day', 'week', 'month', 'year', 'total'] as const

// ── Filters: an empty key means "all" ───────────────────────────────────────

export const visitTypeEnum = { '': '全部到访客户', 'first': '首访', 'second': '复访', 'third_more': '三访及以上', 'special': '特殊到访' }
/** The visit stages that each filter includes. */
export const visitTempTypeEnum = { '': ['1', '2', '3', '4', '5'], 'first': ['1'], 'second': ['2'], 'third_more': ['3', '4', '5'] }
export const dealTypeEnum: Labels = { '': '全部成交', ...dealStatusEnum }
export const dealTempTypeEnum: Record<string, string[]> = { '': ['1', '2', '3'], '1': ['1'], '2': ['2'], '3': ['3'] }
/** Ranges of the reception time. The last one begins at 120 minutes. */
export const visitTimeEnum: Labels = { '0-30分钟': '1', '30-60分钟': '2', '60-120分钟': '3', '120分钟以上': '4' }
export const riskVerdicts = { all: '全部', effective: '有效', review: '待复核', invalid: '无效' }

// ── What is measured ────────────────────────────────────────────────────────

export const qualityTypeEnum = { service_score: '服务分', visit_timer: '均接待时长' }
export const displayTypeEnum = { audio: '录音覆盖率', dizev: '盘客表完善率' }
export const rankOrders = [{ key: 'best', label: '最好' }, { key: 'worst', label: '最差' }]
export const useTypes = {
  daily_time_avg: { label: '日均使用', unit: '分钟' },
  customer_comment: { label: '客户点评', unit: '条' },
  share_audio: { label: '分享录音', unit: '次' },
  review_audio: { label: '复盘录音', unit: '小时' },
  audio_comment: { label: '录音评论', unit: '条' },
  learning_times: { label: '学习次数', unit: '条' },
}

// ── Talk: by visit stage ────────────────────────────────────────────────────

export const visitStages: Labels = { first: '首访', second: '复访', third_more: '三访+' }
export const dimensionVisitTabs = Object.entries(visitStages).map(([id, label]) => ({ id, label }))

/** Names of the overall rate: on its tab, counted by visits, and by customers. */
export const visitRate = { title: '执行率', titleVisit: '平均执行率', titleCustomer: '综合执行率' }
export const demandRate = { title: '挖需率', titleVisit: '平均挖需率', titleCustomer: '综合挖需率' }

/** What the rates are counted by. */
export const huasziZodalist = [{ key: 'visit', label: '来访单' }, { key: 'customer', label: '客户' }]
export const huashuShowTagList = [{ key: 'variance', label: '方差' }, { key: 'standard', label: '行业标杆值' }]
export const huashuPriorityLatitudeList = [{ key: 'all', label: '全部' }, { key: 'sell_point', label: '卖点' }]
