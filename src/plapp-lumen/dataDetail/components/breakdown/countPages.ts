import type { Figure } from '../../../components/figure'
import type { Tile } from '../tiles/FigureTile.vue'
import type { Target } from './kind'
import type { Band } from '@/api/analytics'
import type { Counted, OfBand, OfLevel, OfStage, OfVisits } from '@/api/analyticsDetail'
import { avgStat, dataVisit, visitTimerStat } from '@/api/analytics'
import {
  getDealApi,
  getDealTeamApi,
  getDealTimeApi,
  getDealUserApi,
  getIntentLevelApi,
  getIntentTeamApi,
  getIntentTimeApi,
  getIntentUserApi,
  getTimeTeamApi,
  getTimeTimeApi,
  getTimeUserApi,
  getVisitTeamApi,
  getVisitTimeApi,
  getVisitUserApi,
} from '@/api/analyticsDetail'
import { dealTempTypeEnum, dealTypeEnum, visitTempTypeEnum, visitTimeEnum, visitTypeEnum } from '@/utils/labels/analytics'
import { figureText, percentText } from '../../../components/figure'
import { bandTitle, intentTile, visitTiles } from '../../../components/tiles'
import { createCondition, isGrouping, NOT_SUPPORTED_YET } from '../openLists'
import { breakdown, peopleBy, rowsOf, seriesOf, teamsBy } from './kind'

/** The key that means all stages. Requests then name no stage. */
const ALL = 'all'
const stageOf = (key: string) => key === ALL ? '' : key

const toFigure = ({ count = 0, rate }: Counted): Figure => ({ value: count, share: rate })
const customers = (...args: Parameters<typeof createCondition>): Target => ({ customers: [createCondition(...args)] })
/** When the figures are about the customers of a portrait, a tap can't open a list, and a toast says so. */
const unlessGrouping = (target: Target) => isGrouping() ? NOT_SUPPORTED_YET : target

// ── Reception time ──────────────────────────────────────────────────────────

const LAST_BAND = 120
/** In minutes: the highest value of the filter in the list of visits. */
const MAX_MINUTES = 1000
const bandKey = ({ start, end }: Band) => [start, end].join('-')
function bandOf(key: string): OfBand {
  const [start, end] = key.split('-').map(minutes => Number(minutes) || 0) as [number, number]
  return { duration: bandTitle({ start, end }), start, end }
}
const toVisitFigure = ({ visitNum, visitRate }: { visitNum: number, visitRate: number }): Figure => ({ value: visitNum, share: visitRate })

export const timeCount = breakdown<OfBand>({
  title: '接待时长统计',
  settings: { dimension: 'visit', visitType: 'all', intervals: [{ start: 0, end: 30 }, { start: 30, end: 60 }, { start: 60, end: 120 }] },
  figures: async (query) => {
    const [average, bands] = await Promise.all([avgStat(query), visitTimerStat(query)])
    return {
      mainTile: { label: '平均接待时长', value: average?.avgVisitTimer, pill: `行业标杆 ${average?.variance ?? 0}分钟` },
      tiles: rowsOf(bands).map(band => ({ key: bandKey(band), label: bandTitle(band), ...toVisitFigure(band) })),
    }
  },
  toParams: bandOf,
  teams: async (query, key) => teamsBy(await getTimeTeamApi(query), key, toVisitFigure),
  periods: async (query, key) => seriesOf(await getTimeTimeApi(query), item => ({ [key]: toVisitFigure(item) })),
  people: async (query, key) => peopleBy(await getTimeUserApi(query), key, toVisitFigure),
  heading: key => bandOf(key).duration,
  toRowTexts: (key, figure) => [bandOf(key).duration, figureText(figure)],
  getTarget: (key, { dimension }) => {
    const { duration, start, end } = bandOf(key)
    const band = start >= LAST_BAND ? '4' : visitTimeEnum[duration]
    if (!band || (isGrouping() && start < LAST_BAND))
      return NOT_SUPPORTED_YET
    if (dimension === 'customer')
      return customers('duration_type', '平均接待时长', [band], duration)
    return isGrouping() ? '暂不支持穿透，功能开发中，敬请期待' : { recordings: { visitSpecial: 0, visitTimerStr: `${start}、${end || MAX_MINUTES}` } }
  },
})

// ── Intent and deals ────────────────────────────────────────────────────────

/** The codes of the two intent levels: the one that a person has set, and the one that the models have found. */
const intentFields: Record<string, [code: string, name: string]> = { review: ['intent_level', '意向级别'], ai: ['ai_intent_level', 'AI意向判定'] }

/** These answers use another name for the picture of a consultant. */
function withAvatars(answer: Awaited<ReturnType<typeof getIntentUserApi>> | null) {
  return rowsOf(answer?.consultants).map(({ userAvatar: avatar, ...person }) => ({ ...person, avatar }))
}

export const intentCount = breakdown<OfLevel>({
  title: '意向客户统计',
  settings: { dimension: 'review' },
  modes: [{ key: 'review', label: '复核' }, { key: 'ai', label: 'AI' }],
  figures: async query => ({ tiles: rowsOf((await getIntentLevelApi(query))?.intentLevels).map(intentTile) }),
  toParams: intentLevel => ({ intentLevel }),
  teams: async (query, key) => teamsBy((await getIntentTeamApi(query))?.teams, key, toFigure),
  periods: async (query, key) => seriesOf(await getIntentTimeApi(query), ({ count }) => ({ [key]: { value: count } })),
  people: async (query, key) => peopleBy(withAvatars(await getIntentUserApi(query)), key, toFigure),
  heading: key => `意向${key}`,
  toRowTexts: (key, { value, share }) => [`${key}级客户 ${value}`, `占比${percentText(share)}`],
  getTarget: (key, { dimension }) => unlessGrouping(customers(...intentFields[dimension!]!, [key], key)),
})

const toStageParams = (key: string): OfStage => key === ALL ? {} : { dealStatus: [Number(key)] }

export const dealCount = breakdown<OfStage>({
  title: '成交客户统计',
  settings: { dealStatus: [1, 2, 3] },
  figures: async (query, { dealStatus = [] }) => {
    const { deal, deals } = await getDealApi(query) ?? {}
    const chosen = rowsOf(deals).filter(({ deal }) => dealStatus.map(Number).includes(Number(deal)))
    return {
      mainTile: { key: ALL, label: '成交客户占比', ...deal && toFigure(deal) },
      tiles: chosen.map(({ deal, dealText, ...own }) => ({ key: String(deal), label: dealText, ...toFigure(own) })),
    }
  },
  toParams: toStageParams,
  teams: async (query, key) => teamsBy((await getDealTeamApi(query))?.teams, key, toFigure),
  periods: async (query, key) => seriesOf(await getDealTimeApi(query), item => ({ [key]: toFigure(item) })),
  people: async (query, key) => peopleBy(withAvatars(await getDealUserApi(query)), key, toFigure),
  heading: key => `${dealTypeEnum[stageOf(key)]}客户`,
  toRowTexts: (key, { value, share }) => [`${dealTypeEnum[stageOf(key)]}客户${value}`, `占比${percentText(share)}`],
  getTarget: key => unlessGrouping(customers('deal_status', '成交状态', dealTempTypeEnum[stageOf(key)]!, dealTypeEnum[stageOf(key)])),
})

// ── Visits ──────────────────────────────────────────────────────────────────

type VisitType = keyof typeof visitTypeEnum
const labelOf = (key: string) => visitTypeEnum[stageOf(key) as VisitType]

export const visitCount = breakdown<OfVisits>({
  title: '到访客户统计',
  settings: { dimension: 'customer_num', visitTypes: ['first', 'second', 'third_more'] },
  modes: [{ key: 'customer_num', label: '人' }, { key: 'visit_times', label: '次' }],
  refuse: (mode, { visitTypes }) => mode === 'customer_num' && String(visitTypes) === 'special' ? '只有特殊来访时，不能查看来访维度' : undefined,
  figures: async (query, { dimension, visitTypes }) => {
    const numbers = (await dataVisit(query))?.visitNumberDTO
    return {
      mainTile: { key: ALL, label: '到访客户数', value: numbers?.totalVisit },
      tiles: visitTiles(visitTypes, dimension).map(({ key, field }): Tile => ({ key, label: labelOf(key), value: numbers?.[field] })),
    }
  },
  toParams: key => ({ visitType: stageOf(key) }),
  toSettings: key => ({ visitType: stageOf(key) }),
  teams: async (query, key) => teamsBy((await getVisitTeamApi(query))?.teams, key, ({ value }) => ({ value })),
  periods: async (query, key) => seriesOf(await getVisitTimeApi(query), ({ value }) => ({ [key]: { value } })),
  people: async (query, key) => ({ [key]: rowsOf((await getVisitUserApi(query))?.ranks) }),
  heading: (key, team) => [labelOf(key), team?.teamName].filter(Boolean).join(' / '),
  toRowTexts: (key, figure) => [labelOf(key), figureText(figure)],
  getTarget: (key) => {
    const stages = visitTempTypeEnum[stageOf(key) as keyof typeof visitTempTypeEnum]
    return unlessGrouping(key === 'special'
      ? { recordings: { visitSpecial: 1 } }
      : customers('visit_status', '来访阶段', stages, labelOf(key)))
  },
})
