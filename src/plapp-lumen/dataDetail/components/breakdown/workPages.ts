import type { Tile } from '../tiles/FigureTile.vue'
import type { Target } from './kind'
import type { Measure, Rate } from '@/api/analytics'
import type { OfRate, OfUsage } from '@/api/analyticsDetail'
import { dataJobPerformance, dataUsageData, workQualityStat, workQualityuserStat } from '@/api/analytics'
import { getDisplayTeamApi, getDisplayTimeApi, getDisplayUserApi, getQualityTeamApi, getQualityTimeApi, geUseTeamApi, geUseTimeApi, geUseUserApi } from '@/api/analyticsDetail'
import { displayTypeEnum, qualityTypeEnum, rankOrders, useTypes } from '@/utils/labels/analytics'
import { figureText } from '../../../components/figure'
import { isGrouping, NOT_SUPPORTED_YET } from '../openLists'
import { breakdown, peopleBy, rowsOf, seriesOf } from './kind'

const unlessGrouping = (target: Target) => isGrouping() ? NOT_SUPPORTED_YET : target

/** The tiles that the card's settings name, without those that the server has left out. */
function selectTiles(tiles: (Tile | undefined | null)[], indicators: string[] = []): Tile[] {
  return tiles.filter(tile => tile != null).filter(({ key }) => indicators.includes(key))
}

const pill = (label: string, { variance = 0 }: Pick<Rate, 'variance'>) => `${label} ${variance}`

// ── Quality: each answer contains both measures ─────────────────────────────

type Quality = keyof typeof qualityTypeEnum
function qualityTile(key: Quality, variance: string) {
  return (measure?: Measure | null) => measure && {
    key,
    label: qualityTypeEnum[key],
    value: measure.statisticData,
    pill: pill(variance, measure),
  }
}
const scoreTile = qualityTile('service_score', '方差')
const minutesTile = qualityTile('visit_timer', '行业标杆')

export const qualityData = breakdown({
  title: '工作质量数据',
  settings: { dimension: 'best', statDimension: 'visit', indicators: ['service_score', 'visit_timer'] },
  orders: rankOrders,
  isGroupedByTeam: true,
  figures: async (query, { indicators }) => {
    const { serviceScore, visitTimer } = await workQualityStat(query) ?? {}
    return { tiles: selectTiles([scoreTile(serviceScore), minutesTile(visitTimer)], indicators) }
  },
  toParams: () => ({}),
  toSettings: indicator => ({ indicator }),
  teams: async (query, _, { indicators }) => {
    const { serviceScoreList, visitTimer } = await getQualityTeamApi(query) ?? {}
    const byId = (teams: typeof serviceScoreList) => new Map(rowsOf(teams).map(team => [team.teamId, team]))
    const [scores, minutes] = [byId(serviceScoreList), byId(visitTimer)]
    const rowsByTeam = new Map([...minutes, ...scores])
    return [...rowsByTeam.values()].map(({ teamId, teamName, userIds }) => ({
      teamId,
      teamName,
      userIds,
      tiles: selectTiles([scoreTile(scores.get(teamId)), minutesTile(minutes.get(teamId))], indicators),
    }))
  },
  periods: async query => seriesOf(await getQualityTimeApi(query), ({ serviceScoreRate, visiTimerRate }) => ({
    service_score: { value: serviceScoreRate },
    visit_timer: { value: visiTimerRate },
  })),
  people: async (query) => {
    const { serviceScoreList, visitTimerList } = await workQualityuserStat(query) ?? {}
    const ranked = (people?: typeof serviceScoreList) => rowsOf(people).map(person => ({ ...person, value: person.statisticData }))
    return { service_score: ranked(serviceScoreList), visit_timer: ranked(visitTimerList) }
  },
  heading: key => qualityTypeEnum[key as Quality],
  toRowTexts: (key, figure) => [qualityTypeEnum[key as Quality], figureText(figure)],
  getTarget: (_, { statDimension }) => unlessGrouping(statDimension === 'customer' ? { customers: [] } : { recordings: { visitSpecial: 0 } }),
})

// ── Performance ─────────────────────────────────────────────────────────────

type Display = keyof typeof displayTypeEnum
function rateTiles({ audioRate, dizevRate }: Partial<Record<'audioRate' | 'dizevRate', Rate | null>>, indicators?: string[]) {
  const tile = (key: Display, rate?: Rate | null) => rate && {
    key,
    label: displayTypeEnum[key],
    value: rate.rate,
    unit: '%',
    pill: pill('方差', rate),
  }
  return selectTiles([tile('audio', audioRate), tile('dizev', dizevRate)], indicators)
}
const inPercent = ({ value }: { value: number | null }) => ({ value, unit: '%' })

export const displayData = breakdown<OfRate>({
  title: '工作表现数据',
  settings: { dimension: 'best', indicators: ['audio', 'dizev'] },
  orders: rankOrders,
  isGroupedByTeam: true,
  figures: async (query, { indicators }) => ({ tiles: rateTiles(await dataJobPerformance(query) ?? {}, indicators) }),
  toParams: rate => ({ rate }),
  toSettings: indicator => ({ indicator }),
  teams: async (query, _, { indicators }) => {
    const teams = rowsOf((await getDisplayTeamApi(query))?.teamRates)
    return teams.map(team => ({ ...team, tiles: rateTiles(team, indicators) }))
  },
  periods: async (query, key) => seriesOf(await getDisplayTimeApi(query), item => ({ [key]: inPercent(item) })),
  people: async (query, key) => peopleBy((await getDisplayUserApi(query))?.ranks, key, inPercent),
  heading: key => displayTypeEnum[key as Display],
  toRowTexts: (key, figure) => [displayTypeEnum[key as Display], figureText(figure)],
  getTarget: key => unlessGrouping(key === 'audio' ? { recordings: { visitSpecial: 0 } } : { assessments: true }),
})

// ── Usage ───────────────────────────────────────────────────────────────────

type Usage = keyof typeof useTypes
/** The field of each figure in the answers, in the order of the page. */
const salesFigures = [
  { key: 'daily_time_avg', field: 'usage', ofTeam: 'dailyTimeAvg' },
  { key: 'review_audio', field: 'review', ofTeam: 'reviewAudio' },
  { key: 'learning_times', field: 'learn', ofTeam: 'learningTimes' },
] as const
const managersFigures = [
  { key: 'daily_time_avg', field: 'usage' },
  { key: 'customer_comment', field: 'cusComment' },
  { key: 'share_audio', field: 'share' },
  { key: 'review_audio', field: 'review' },
  { key: 'audio_comment', field: 'audioComment' },
] as const
/** The sign only says whether the figure fell. */
function usageTile(key: Usage, figure?: number | null): Tile {
  const { label, unit } = useTypes[key]
  return { key, label, value: Math.abs(figure ?? 0), unit }
}
const toUsageFigure = (key: string, { value }: { value: number | null }) => ({ value, unit: useTypes[key as Usage].unit })

export const useData = breakdown<OfUsage>({
  title: '使用数据',
  settings: {
    dimension: 'sale',
    saleIndicators: ['daily_time_avg', 'review_audio', 'learning_times'],
    manageIndicators: ['daily_time_avg', 'review_audio', 'share_audio'],
  },
  modes: [{ key: 'sale', label: '销售' }, { key: 'manage', label: '管理' }],
  isGroupedByTeam: true,
  figures: async (query, { dimension, saleIndicators, manageIndicators }) => {
    const { user, manager } = await dataUsageData(query) ?? {}
    return {
      tiles: dimension === 'manage'
        ? selectTiles(managersFigures.map(({ key, field }) => usageTile(key, manager?.[field])), manageIndicators)
        : selectTiles(salesFigures.map(({ key, field }) => usageTile(key, user?.[field])), saleIndicators),
    }
  },
  toParams: usageDataType => ({ usageDataType }),
  toSettings: indicator => ({ indicator }),
  teams: async (query, _, { dimension, saleIndicators }) => {
    if (dimension === 'manage')
      return []
    const teams = rowsOf((await geUseTeamApi(query))?.teams)
    return teams.map(team => ({
      ...team,
      tiles: selectTiles(salesFigures.map(({ key, ofTeam }) => usageTile(key, team[ofTeam])), saleIndicators),
    }))
  },
  periods: async (query, key) => seriesOf(await geUseTimeApi(query), item => ({ [key]: toUsageFigure(key, item) })),
  people: async (query, key) => peopleBy((await geUseUserApi(query))?.ranks, key, person => toUsageFigure(key, person)),
  heading: key => useTypes[key as Usage].label,
  toRowTexts: (key, figure) => [useTypes[key as Usage].label, figureText(figure)],
})
