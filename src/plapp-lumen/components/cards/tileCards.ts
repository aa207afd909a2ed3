import type { CardKind } from './kind'
import type { Tile } from './TileBody.vue'
import type { UsageFigures } from '@/api/analytics'
import { avgStat, dataUsageData, dataVisit, dealCard, intentCard, rhetoricCardStat, visitTimerStat } from '@/api/analytics'
import { stageColours } from '@/components/chart/colours'
import { toast } from '@/kit/feedback'
import { hasBadgeRight } from '@/pl-base/session/badgeRights'
import { visitStages } from '@/utils/labels/analytics'
import { bandTitle, intentTile, visitTiles } from '../tiles'
import { cardKind, chosenOf, multipleChoice, NO_DATA_CHOSEN, singleChoice, toDetailPage } from './kind'
import TileBody from './TileBody.vue'

/** A stage keeps its colour, whichever other stages are shown. */
const tileColourAt = (index: number) => stageColours[index % stageColours.length]!
const ONLY_TIME = '使用数据卡片仅受时间筛选范围的影响'

const stageTiles = Object.entries({ ...visitStages, special: '特殊到访' }).map(([key, label], at) => ({ key, label, colour: tileColourAt(at) }))
const stageTile = (key: string) => stageTiles.find(stage => stage.key === key)!
const noVisits = { totalVisit: 0, totalVisitMoM: 0, firstVisit: 0, secondVisit: 0, manyVisit: 0, specialVisit: 0 }
const noUsage: UsageFigures = { usage: 0, review: 0, learn: 0, share: 0, cusComment: 0, audioComment: 0 }
const sources = ['来自销售顾问创建', '来自API同步', '来自表格导入（包含RPA）']
const levels = [...'ABCDE']

type UsageTile = Pick<Tile, 'key' | 'label' | 'colour' | 'unit'> & { field: keyof UsageFigures }
const [blue, teal, amber, violet] = stageColours
const time: UsageTile = { key: 'daily_time_avg', label: '日均时长', field: 'usage', colour: blue!, unit: '分钟' }
const review: UsageTile = { key: 'review_audio', label: '复盘录音', field: 'review', colour: teal!, unit: '小时' }
const usageTiles: Record<'sale' | 'manage', UsageTile[]> = {
  sale: [time, review, { key: 'learning_times', label: '学习次数', field: 'learn', colour: amber!, unit: '次' }],
  manage: [
    time,
    review,
    { key: 'share_audio', label: '分享录音', field: 'share', colour: violet!, unit: '次' },
    { key: 'customer_comment', label: '客户评论', field: 'cusComment', colour: blue!, unit: '条' },
    { key: 'audio_comment', label: '录音评论', field: 'audioComment', colour: blue!, unit: '条' },
  ],
}
/** The sign only says whether the figure fell. */
const unsigned = (figure: number) => ({ value: Math.abs(figure), falls: figure < 0 })
const labelsOf = (rows: { key: string, label: string }[]) => rows.map(({ key, label }): [string, string] => [key, label])

const speechTiles = [
  { key: 'iterations', label: '更新次数', field: 'editCount', colour: blue!, unit: '次' },
  { key: 'word_count_rhetoric', label: '说辞字数', field: 'wordCount', colour: teal!, unit: '字' },
  { key: 'learning_times', label: '学习次数', field: 'lookCount', colour: amber!, unit: '次' },
] as const

export const tileCards: Record<string, CardKind> = {
  visit: cardKind({
    pills: 'dimension',
    settings: [
      singleChoice('dimension', '优先展示维度', [['customer_num', '人'], ['visit_times', '次']]),
      multipleChoice('visitTypes', '展示数据', labelsOf(stageTiles), NO_DATA_CHOSEN),
    ],
    refuse: ({ dimension, visitTypes }) => dimension === 'customer_num' && String(visitTypes) === 'special'
      ? '除特殊来访外，至少选择一个展示数据'
      : undefined,
    empty: { visitNumberDTO: noVisits, lastSyncType: -1, lastSyncTime: '' },
    load: dataVisit,
    keepsOldFigures: true,
    bones: ({ visitTypes = [] }) => [[36], [58, visitTypes.length], [18]],
    body: TileBody,
    view: ({ visitNumberDTO: numbers, lastSyncType, lastSyncTime }, { dimension, visitTypes }) => ({
      figure: { value: numbers.totalVisit, unit: '人', change: numbers.totalVisitMoM },
      tiles: visitTiles(visitTypes, dimension).map(({ key, field }) => ({ ...stageTile(key), value: numbers[field] })),
      source: lastSyncTime ? { tag: sources[lastSyncType], text: `最近一条数据同步于 ${lastSyncTime}` } : undefined,
    }),
    target: toDetailPage('visitCount', ({ visitNumberDTO }) => visitNumberDTO.totalVisit),
  }),

  receiption_time: cardKind({
    settings: [
      singleChoice('dimension', '数据统计维度', [['visit', '来访单'], ['customer', '客户']]),
      { key: 'intervals', section: '展示数据', kind: 'bands', options: [], needed: '至少选择一个展示时间段' },
      singleChoice('visitType', '来访阶段', [['all', '全部'], ...Object.entries(visitStages)]),
    ],
    empty: { list: [], avgVisitTimer: 0, variance: 0 },
    load: async query => ({ list: await visitTimerStat(query), ...await avgStat(query) }),
    keepsOldFigures: true,
    bones: ({ intervals = [] }) => [[36], [58, intervals.length]],
    body: TileBody,
    view: ({ list, avgVisitTimer, variance }) => ({
      figure: { value: avgVisitTimer, pill: `行业标杆 ${variance}分钟` },
      tiles: list.map(({ start, end, visitNum, visitRate }, at) => ({
        key: String(at),
        label: bandTitle({ start, end }),
        value: visitNum,
        share: visitRate,
        colour: tileColourAt(at),
      })),
    }),
    target: toDetailPage('timeCount'),
  }),

  intent: cardKind({
    pills: 'dimension',
    settings: [
      singleChoice('dimension', '优先展示维度', [['review', '复核'], ['ai', 'AI']]),
      multipleChoice('intentLevels', '展示数据', levels.map(level => [level, `意向${level}`]), NO_DATA_CHOSEN),
    ],
    empty: { intentLevels: [] },
    load: intentCard,
    keepsOldFigures: true,
    bones: ({ intentLevels = [] }) => [[58, intentLevels.length]],
    body: TileBody,
    view: ({ intentLevels }) => ({
      tiles: intentLevels.map((level) => {
        const at = levels.indexOf(level.intentLevel)
        return { ...intentTile(level), ...at < 0 && { label: '' }, colour: tileColourAt(at) }
      }),
    }),
    target: toDetailPage('intentCount', ({ intentLevels }) => intentLevels[0]?.total),
  }),

  deal: cardKind({
    settings: [multipleChoice('dealStatus', '展示数据', [[1, '认筹'], [2, '认购'], [3, '签约']], NO_DATA_CHOSEN)],
    empty: { deals: [] },
    load: dealCard,
    keepsOldFigures: true,
    bones: ({ dealStatus = [] }) => [[58, dealStatus.length]],
    body: TileBody,
    view: ({ deals }) => ({
      tiles: deals.map(({ id, dealText, count, rate }, at) => ({
        key: id,
        label: dealText,
        value: count,
        share: rate,
        colour: tileColourAt(at),
      })),
    }),
    target: toDetailPage('dealCount', ({ deals }) => deals[0]?.total),
  }),

  usage: cardKind({
    tip: ONLY_TIME,
    pills: 'dimension',
    settings: [
      singleChoice('dimension', '优先展示维度', [['sale', '销售'], ['manage', '管理']]),
      multipleChoice('saleIndicators', '销售展示数据', labelsOf(usageTiles.sale), NO_DATA_CHOSEN),
      multipleChoice('manageIndicators', '管理展示数据', labelsOf(usageTiles.manage), NO_DATA_CHOSEN),
    ],
    empty: { user: noUsage, manager: noUsage },
    load: dataUsageData,
    bones: () => [[58, 3]],
    body: TileBody,
    view: ({ user, manager }, { dimension, saleIndicators, manageIndicators }) => {
      const [figures, tiles] = dimension === 'manage'
        ? [manager, chosenOf(usageTiles.manage, manageIndicators)]
        : [user, chosenOf(usageTiles.sale, saleIndicators)]
      return { tiles: tiles.map(({ field, ...tile }) => ({ ...tile, ...unsigned(figures[field]) })) }
    },
    target: toDetailPage('useData'),
  }),

  sales_speech_stat: cardKind({
    tip: ONLY_TIME,
    mark: '内测中',
    settings: [multipleChoice('saleIndicators', '展示数据', [['iterations', '更新次数'], ['word_count_rhetoric', '说辞次数'], ['learning_times', '学习次数']])],
    empty: { editCount: 0, wordCount: 0, lookCount: 0 },
    load: rhetoricCardStat,
    bones: () => [[58, 3]],
    body: TileBody,
    view: (figures, { saleIndicators }) => ({
      tiles: chosenOf([...speechTiles], saleIndicators).map(({ field, ...tile }) => ({ ...tile, value: figures[field] })),
    }),
    target: () => {
      if (hasBadgeRight('@app:av:op:rhetoric'))
        return ['/plapp-aicard/marketing/list']
      toast('销讲挖掘未授权')
    },
  }),
}
