import type { RankedRate, Rows, StatQuery } from '@/api/analytics'
import type { PersonRate } from '@/api/analyticsDetail'
import type { PageOf } from '@/api/page'
import { demandStat, hotWordsDimensionList, hotWordsStatList, projectSaleStat, riskAllStat, riskStat, visitStat } from '@/api/analytics'
import { getDemandCountUserApi, getHotWordUserApi, getSellUserhApi, getSpecialCountUserApi, getWarnCountUserApi } from '@/api/analyticsDetail'
import { dimensionVisitTabs, rankOrders, riskVerdicts } from '@/utils/labels/analytics'
import { specialVisitStrMap } from '@/utils/labels/visit'
import { percentText } from '../../../components/figure'
import { pageOfRows, ranking } from './kind'

/** Some requests for consultants call the order `sort`, others `dimension`, so both are sent. */
const toOrderParams = (order = 'best') => ({ sort: order, dimension: order })

interface OfStage { visitType: string, sort: string }

/** Ranks talk points by how often consultants mentioned them to customers of one visit stage. */
function talkPoints(
  title: string,
  name: string,
  points: (query: StatQuery & Rows & OfStage) => Promise<PageOf<RankedRate>>,
  people: (query: StatQuery & OfStage & { speechId: string }) => Promise<PersonRate[]>,
) {
  return ranking<OfStage>({
    title,
    titles: [name, '执行率'],
    settings: { dimension: 'worst' },
    tabs: () => dimensionVisitTabs,
    orders: [...rankOrders].reverse(),
    toParams: (visitType, sort) => ({ visitType, sort }),
    rows: async query => pageOfRows(await points(query), ({ speechId, speechName, rate }) => ({
      key: speechId,
      cells: [speechName, percentText(rate)],
      params: { speechId },
    })),
    isWorst: order => order === 'worst',
    people: (query, params) => people({ ...query, ...params, ...toOrderParams(query.sort) }),
  })
}
export const projectSellList = talkPoints('项目卖点', '卖点话术点', projectSaleStat, getSellUserhApi)
export const demandList = talkPoints('挖需统计', '挖需点', demandStat, getDemandCountUserApi)

export const hotWordList = ranking<{ dimensionId: string }>({
  title: '销售热词统计',
  titles: ['热词', '命中次数'],
  settings: {},
  tabs: async () => {
    const dimensions = await hotWordsDimensionList() ?? []
    return [{ id: '', label: '全部' }, ...dimensions.map(({ dimensionId, dimensionName }) => ({ id: dimensionId, label: dimensionName }))]
  },
  toParams: dimensionId => ({ dimensionId }),
  rows: async query => pageOfRows(await hotWordsStatList(query), ({ speechId, ruleName, num }) => ({
    key: `${speechId}${ruleName}`,
    cells: [ruleName, num],
    params: { speechId, ruleName },
  })),
  isWorst: () => false,
  people: (query, params) => getHotWordUserApi({ ...query, ...params, ...toOrderParams() }),
})

interface Judged { dimension: string }

export const specialVisitList = ranking<Judged>({
  title: '特殊来访',
  titles: ['分类', '数量'],
  settings: { dimension: 'effective' },
  orders: [{ key: 'effective', label: '有效' }, { key: 'invalid', label: '无效' }],
  toParams: (_, dimension) => ({ dimension }),
  rows: async ({ page, size, ...query }) => {
    const content = await visitStat(query) ?? []
    return pageOfRows({ content, totalPages: 1 }, ({ visitLabel, num }) => ({
      key: visitLabel,
      cells: [specialVisitStrMap[visitLabel] ?? '', num],
      params: { visitLabel },
    }))
  },
  isWorst: () => true,
  people: (query, params) => getSpecialCountUserApi({ ...query, ...params, ...toOrderParams(query.dimension) }),
})

const verdicts = Object.entries(riskVerdicts).map(([id, label]) => ({ id, label }))

export const warningList = ranking<Judged>({
  title: '风险预警',
  titles: ['风控点', '触发次数'],
  settings: { dimensionList: ['all'] },
  tabs: ({ dimensionList = [] }) => {
    const shown = dimensionList.flatMap(id => verdicts.find(verdict => verdict.id === id) ?? [])
    return shown.length ? shown : verdicts.slice(0, 1)
  },
  toParams: dimension => ({ dimension }),
  total: riskAllStat,
  rows: async query => pageOfRows(await riskStat(query), ({ speechId, speechName, num }) => ({
    key: speechId,
    cells: [speechName, num],
    params: { speechId, speechName },
  })),
  isWorst: () => true,
  people: (query, params) => getWarnCountUserApi({ ...query, ...params, ...toOrderParams(query.dimension) }),
  isPlayable: true,
})
