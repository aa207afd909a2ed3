import type { CardConfig } from '@/api/analytics'
import type { CardGroup, CardInfo, Methodology, Template } from '@/api/analyticsMethod'
import { formatTime } from '@/utils/date'

const allStages = ['first', 'second', 'third_more']

/** Every kind of card that a board can hold, with the settings that it begins with. */
const kinds: [type: string, name: string, config: CardConfig][] = [
  ['visit', '到访客户', { dimension: 'customer_num', visitTypes: allStages }],
  ['sales_speech', '销讲执行率', { dimension: 'visit', visitTypes: allStages, label: 'variance', showDimension: 'all' }],
  ['focus', '客户抗性点', { limit: 3 }],
  ['selling_point', '项目卖点', { limit: 3, dimension: 'best' }],
  ['sales_hot_word', '销售热词', { limit: 3 }],
  ['demand_speech', '挖需执行率', { dimension: 'visit', visitTypes: allStages, label: 'standard' }],
  ['demand', '挖需话术统计', { limit: 3, dimension: 'best' }],
  ['sales_speech_stat', '销讲说辞', { saleIndicators: ['iterations', 'word_count_rhetoric', 'learning_times'] }],
  ['work_performance', '工作表现', { dimension: 'best', indicators: ['audio', 'dizev'], limit: 3 }],
  ['work_quality', '工作质量', { dimension: 'best', statDimension: 'visit', indicators: ['service_score', 'visit_timer'], limit: 3 }],
  ['receiption_time', '接待时长', {
    dimension: 'visit',
    visitType: 'all',
    intervals: [{ start: 0, end: 30 }, { start: 30, end: 60 }, { start: 60, end: 120 }],
  }],
  ['usage', '使用数据', {
    dimension: 'sale',
    saleIndicators: ['daily_time_avg', 'review_audio', 'learning_times'],
    manageIndicators: ['daily_time_avg', 'review_audio', 'share_audio'],
  }],
  ['risk_warning', '风险预警', { limit: 3, dimensionList: ['all', 'effective', 'review', 'invalid'] }],
  ['special_visit', '特殊来访', { limit: 3, dimension: 'effective' }],
  ['intent', '意向客户', { dimension: 'review', intentLevels: ['A', 'B', 'C'] }],
  ['deal', '客户成交', { dealStatus: [1, 2, 3] }],
  ['portrait_insight', '客户画像洞察', {}],
  ['competitor', '竞品分析', {}],
]
export const catalogue: CardInfo[] = kinds.map(([type, name, config], rank) => ({
  cardInfoId: String(5101 + rank),
  type,
  name,
  hasUse: type !== 'competitor',
  config: JSON.stringify(config),
  rank,
}))

let lastId = 5500
export const nextId = () => String(++lastId)

/** Gives each card of a group its own id on the board. */
export function withCardIds({ groupId, name, rank, cardInfoList }: CardGroup): CardGroup {
  const cards = cardInfoList.map(card => ({ ...card, templateCardId: card.templateCardId ?? nextId() }))
  return { groupId, name, rank, cardInfoList: cards }
}

const outline = {
  客户到访: ['visit'],
  销讲执行: ['sales_speech', 'focus', 'selling_point', 'sales_hot_word', 'demand_speech', 'demand', 'sales_speech_stat'],
  团队管理: ['work_performance', 'work_quality', 'receiption_time', 'usage'],
  风控: ['risk_warning', 'special_visit'],
  客户经营: ['intent', 'deal', 'portrait_insight', 'competitor'],
}

export function newTemplate(templateName: string, picture = ''): Template {
  const groups = Object.entries(outline).map(([name, types], rank) => {
    const cardInfoList = types.map(type => catalogue.find(card => card.type === type)!)
    return withCardIds({ groupId: nextId(), name, rank, cardInfoList })
  })
  return { templateId: nextId(), templateName, hasUse: true, updateTime: formatTime(), picture, cardGroupVOList: groups }
}

export const methodology: Methodology = {
  templateId: '5001',
  picture: '/files/methods/cover.svg',
  title: '案场五步数据管理法',
  labels: '到访、销讲、抗性、团队、风控',
  authorName: '方敏',
  authorInfo: '十二年案场管理经验，带过九个千套大盘',
  content: '/files/methods/guide.svg',
  wechatCusService: 'https://maker.sonvera.example/service',
}

export const boards = new Map<string, Template[]>()

/** Each user has their own boards in each project. */
export function templatesOf({ userId, estateId }: { userId: string, estateId: string }): Template[] {
  const key = `${userId}-${estateId}`
  if (!boards.has(key))
    boards.set(key, [newTemplate(methodology.title, methodology.picture)])
  return boards.get(key)!
}
