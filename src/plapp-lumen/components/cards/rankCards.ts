import type { CardKind } from './kind'
import type { CardConfig, HotWordDimension, RankedRate, Ranking, StatQuery } from '@/api/analytics'
import { dataResistancePoint, demandStat, hotWordsDimensionList, hotWordsStatList, projectSaleStat, riskAllStat, riskStat, visitStat } from '@/api/analytics'
import { dimensionVisitTabs, warnTypeConObj } from '@/utils/labels/analytics'
import { specialVisitReasons } from '@/utils/labels/visit'
import { cardKind, limitOf, limits, many, one, opens } from './kind'
import RankBody from './RankBody.vue'

const none = { content: [], total: 0 }
const ALL = { dimensionId: '', dimensionName: '全部' }
const orders = one('dimension', '优先展示纬度', [['best', '最好'], ['worst', '最差']])
const reasons = Object.fromEntries(Object.values(specialVisitReasons).flat().map(({ visitLabel, label }) => [visitLabel, label]))
const verdicts = Object.entries(warnTypeConObj)
const rows = (config: CardConfig) => [[18], ...Array.from({ length: limitOf(config) }, () => [32])] as [number][]

/** Talk points by how often they were told, for customers of one visit stage. */
function talkPoints(request: (query: StatQuery & { size: number, visitType: string }) => Promise<Ranking<RankedRate>>, title: string, page: string) {
  return cardKind({
    settings: [limits, orders],
    load: async (query, picked) => {
      const visitType = picked || 'first'
      return { visitType, ...await request({ ...query, visitType, size: limitOf(JSON.parse(query.config)) }) }
    },
    empty: none,
    bones: config => [[32], ...rows(config)],
    body: RankBody,
    view: ({ visitType, content, total }, config) => ({
      tabs: dimensionVisitTabs.map(({ id, label }) => ({ key: id, label })),
      tab: visitType,
      order: config.dimension,
      orders: orders.options,
      titles: [title, '执行率'],
      rows: content.map(({ speechId, speechName, rate }) => ({ key: speechId, cells: [speechName, `${rate}%`] })),
      worst: config.dimension === 'worst',
      more: total > limitOf(config) ? total : 0,
    }),
    target: opens(page),
  })
}

export const rankCards: Record<string, CardKind> = {
  focus: cardKind({
    settings: [limits],
    load: dataResistancePoint,
    empty: { resistancePoints: [] },
    keeps: true,
    bones: config => [...rows(config), [36]],
    body: RankBody,
    view: ({ resistancePoints }, config) => ({
      titles: ['分类', '提及客户数', '占比'],
      rows: resistancePoints.slice(0, limitOf(config, Infinity)).map(({ id, className, cusNumber, rate }) => ({ key: id, cells: [className, cusNumber, `${rate}%`] })),
      more: resistancePoints.length,
    }),
    target: opens('attentionIndex'),
  }),

  sales_hot_word: cardKind<Ranking<{ ruleName: string, num: number }> & { dimensions: HotWordDimension[], dimensionId: string }>({
    settings: [limits],
    load: async (query, dimensionId, former) => {
      const dimensions = former?.dimensions ?? [ALL, ...await hotWordsDimensionList() ?? []]
      return { dimensions, dimensionId, ...await hotWordsStatList({ ...query, dimensionId, size: limitOf(JSON.parse(query.config)) }) }
    },
    empty: none,
    bones: config => [[32], ...rows(config), [36]],
    body: RankBody,
    view: ({ dimensions, dimensionId, content, total }, config) => ({
      tabs: dimensions.map(({ dimensionId, dimensionName }) => ({ key: dimensionId, label: dimensionName })),
      tab: dimensionId,
      titles: ['热词', '命中次数'],
      rows: content.map(({ ruleName, num }) => ({ key: ruleName, cells: [ruleName, num] })),
      more: total > limitOf(config) ? total : 0,
    }),
    target: opens('hotWordList'),
  }),

  risk_warning: cardKind({
    tip: '无效风控仅做展示，不参与统计',
    settings: [many('dimensionList', '展示数据', verdicts), limits],
    load: async (query, picked) => {
      const dimension = picked || 'all'
      const { num = 0 } = await riskAllStat({ ...query, dimension }) ?? {}
      return { num, dimension, ...await riskStat({ ...query, dimension, size: limitOf(JSON.parse(query.config)) }) }
    },
    empty: none,
    bones: config => [[36], [32], ...rows(config)],
    body: RankBody,
    view: ({ num, dimension, content, total }, config) => ({
      figure: { value: num, unit: '次' },
      tabs: verdicts.filter(([key]) => config.dimensionList?.includes(key)).map(([key, label]) => ({ key, label })),
      tab: dimension,
      titles: ['风控点', '触发次数'],
      rows: content.map(({ speechId, speechName, num }) => ({ key: speechId, cells: [speechName, num] })),
      worst: true,
      more: total > limitOf(config) ? total : 0,
    }),
    target: opens('warningList'),
  }),

  special_visit: cardKind({
    pills: 'dimension',
    settings: [limits, one('dimension', '优先展示纬度', [['effective', '有效'], ['invalid', '无效']])],
    load: async query => await visitStat({ ...query, size: limitOf(JSON.parse(query.config)) }) ?? [],
    bones: rows,
    body: RankBody,
    view: (content, config) => ({
      titles: ['分类', '数量'],
      rows: content.slice(0, limitOf(config)).map(({ visitLabel, num }) => ({ key: visitLabel, cells: [reasons[visitLabel] ?? '', num] })),
      worst: true,
      more: content.length > limitOf(config) ? content.length : 0,
    }),
    target: opens('specialVisitList'),
  }),

  selling_point: talkPoints(projectSaleStat, '卖点话术点', 'projectSellList'),
  demand: talkPoints(demandStat, '挖需点', 'demandList'),
}
