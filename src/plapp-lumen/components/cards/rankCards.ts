import type { CardKind, Setting } from './kind'
import type { CardConfig, HotWordDimension, RankedRate, RankedWord, Rows, StatQuery } from '@/api/analytics'
import type { PageOf } from '@/api/page'
import { dataResistancePoint, demandStat, hotWordsDimensionList, hotWordsStatList, projectSaleStat, riskAllStat, riskStat, visitStat } from '@/api/analytics'
import { dimensionVisitTabs, rankOrders, riskVerdicts } from '@/utils/labels/analytics'
import { specialVisitStrMap } from '@/utils/labels/visit'
import { percentText } from '../figure'
import { cardKind, limitOf, limits, multipleChoice, singleChoice, toDetailPage } from './kind'
import RankBody from './RankBody.vue'

const ALL = { dimensionId: '', dimensionName: '全部' }
const orders: Setting = { key: 'dimension', section: '优先展示纬度', kind: 'one', options: rankOrders }
const verdicts = Object.entries(riskVerdicts)
const verdictsOf = ({ dimensionList }: CardConfig) => verdicts.filter(([key]) => dimensionList?.includes(key))
type Ranked<Row> = Required<PageOf<Row>>
const noRows = { content: [], total: 0, totalPages: 0 }
/** The length of the whole list, if it is longer than the card shows; otherwise 0. */
const moreOf = ({ total }: { total: number | string }, config: CardConfig) => Number(total) > limitOf(config) ? Number(total) : 0
const rows = (config: CardConfig) => [[18], ...Array.from({ length: limitOf(config) }, () => [32])] as [number][]

/** Ranks talk points by how often consultants mentioned them to customers of one visit stage. */
function talkPoints(
  request: (query: StatQuery & Rows & { visitType: string }) => Promise<PageOf<RankedRate>>,
  title: string,
  page: string,
) {
  return cardKind({
    settings: [limits, orders],
    empty: { visitType: '', ...noRows },
    load: async (query, picked) => {
      const visitType = picked || 'first'
      return { visitType, ...await request({ ...query, visitType, size: limitOf(JSON.parse(query.config)) }) }
    },
    bones: config => [[32], ...rows(config)],
    body: RankBody,
    view: ({ visitType, content, total }, config) => ({
      tabs: dimensionVisitTabs.map(({ id, label }) => ({ key: id, label })),
      tab: visitType,
      order: config.dimension,
      orders: orders.options,
      titles: [title, '执行率'],
      rows: content.map(({ speechId, speechName, rate }) => ({ key: speechId, cells: [speechName, percentText(rate)] })),
      worst: config.dimension === 'worst',
      more: moreOf({ total }, config),
    }),
    target: toDetailPage(page),
  })
}

export const rankCards: Record<string, CardKind> = {
  focus: cardKind({
    settings: [limits],
    empty: { resistancePoints: [] },
    load: dataResistancePoint,
    keepsOldFigures: true,
    bones: config => [...rows(config), [36]],
    body: RankBody,
    view: ({ resistancePoints }, config) => ({
      titles: ['分类', '提及客户数', '占比'],
      rows: resistancePoints.slice(0, limitOf(config, Infinity)).map(({ id, className, cusNumber, rate }) => ({
        key: id,
        cells: [className, cusNumber, percentText(rate)],
      })),
      more: resistancePoints.length,
    }),
    target: toDetailPage('attentionIndex'),
  }),

  sales_hot_word: cardKind<Ranked<RankedWord> & { dimensions: HotWordDimension[], dimensionId: string }>({
    settings: [limits],
    empty: { dimensions: [], dimensionId: '', ...noRows },
    load: async (query, dimensionId, former) => {
      const dimensions = former?.dimensions ?? [ALL, ...await hotWordsDimensionList() ?? []]
      return { dimensions, dimensionId, ...await hotWordsStatList({ ...query, dimensionId, size: limitOf(JSON.parse(query.config)) }) }
    },
    bones: config => [[32], ...rows(config), [36]],
    body: RankBody,
    view: ({ dimensions, dimensionId, content, total }, config) => ({
      tabs: dimensions.map(({ dimensionId, dimensionName }) => ({ key: dimensionId, label: dimensionName })),
      tab: dimensionId,
      titles: ['热词', '命中次数'],
      rows: content.map(({ speechId, ruleName, num }) => ({ key: `${speechId}${ruleName}`, cells: [ruleName, num] })),
      more: moreOf({ total }, config),
    }),
    target: toDetailPage('hotWordList'),
  }),

  risk_warning: cardKind({
    tip: '无效风控仅做展示，不参与统计',
    settings: [multipleChoice('dimensionList', '展示数据', verdicts), limits],
    empty: { num: 0, dimension: '', ...noRows },
    load: async (query, picked) => {
      const offered = verdictsOf(JSON.parse(query.config)).map(([key]) => key)
      const dimension = offered.includes(picked) ? picked : offered[0] ?? 'all'
      const total = await riskAllStat({ ...query, dimension })
      return { num: total?.num, dimension, ...await riskStat({ ...query, dimension, size: limitOf(JSON.parse(query.config)) }) }
    },
    bones: config => [[36], [32], ...rows(config)],
    body: RankBody,
    view: ({ num, dimension, content, total }, config) => ({
      figure: { value: num, unit: '次' },
      tabs: verdictsOf(config).map(([key, label]) => ({ key, label })),
      tab: dimension,
      titles: ['风控点', '触发次数'],
      rows: content.map(({ speechId, speechName, num }) => ({ key: speechId, cells: [speechName, num] })),
      worst: true,
      more: moreOf({ total }, config),
    }),
    target: toDetailPage('warningList'),
  }),

  special_visit: cardKind({
    pills: 'dimension',
    settings: [limits, singleChoice('dimension', '优先展示纬度', [['effective', '有效'], ['invalid', '无效']])],
    empty: { content: [] },
    load: async query => ({ content: await visitStat({ ...query, size: limitOf(JSON.parse(query.config)) }) }),
    bones: rows,
    body: RankBody,
    view: ({ content }, config) => ({
      titles: ['分类', '数量'],
      rows: content.slice(0, limitOf(config)).map(({ visitLabel, num }) => ({
        key: visitLabel,
        cells: [specialVisitStrMap[visitLabel] ?? '', num],
      })),
      worst: true,
      more: content.length > limitOf(config) ? content.length : 0,
    }),
    target: toDetailPage('specialVisitList'),
  }),

  selling_point: talkPoints(projectSaleStat, '卖点话术点', 'projectSellList'),
  demand: talkPoints(demandStat, '挖需点', 'demandList'),
}
