import type { RankPageParams, RankQuery } from './rankPageParams'
import type { StaffRow, TeamRow } from '@/api/cockpit'
import {
  essayContributeStat,
  essayContributeStatByTeam,
  essayContributeStatByUser,
  essayLearnStat,
  essayLearnStatByTeam,
  essayLearnStatByUser,
  intentStatByTeam,
  intentStatByUser,
  riskStatByTeam,
  riskStatByUser,
  serveStat,
  teamRank,
  userRank,
} from '@/api/cockpit'
import { openPage } from './rankPageParams'

type AnswerTo<Request extends (...input: any[]) => Promise<unknown>> = Awaited<ReturnType<Request>>
type Row
  = & AnswerTo<typeof teamRank>['team'][0]
    & AnswerTo<typeof essayContributeStatByTeam>['detail'][0]
    & AnswerTo<typeof essayLearnStatByTeam>['detail'][0]
    & AnswerTo<typeof intentStatByTeam>[0]
    & AnswerTo<typeof riskStatByTeam>['team'][0]
type Total = AnswerTo<typeof serveStat> & AnswerTo<typeof essayContributeStat> & AnswerTo<typeof essayLearnStat>

/** The figures of a person, of a team, or of all together. Each answer of the server holds some of them. */
export type Figures = Partial<Omit<Row & Total, keyof TeamRow>>
export interface Figure { label: string, key: keyof Figures, unit?: string }
export const figureOf = (of: Figures | undefined, { key }: Figure) => of?.[key]

/** A team or a member of the staff. */
export type RankedRow = Partial<StaffRow & TeamRow> & Figures
export type Side = 'user' | 'team'

interface SideOfRanking {
  rows: (query: RankQuery) => Promise<RankedRow[]>
  /** The page that lists all rows, if the card shows only the first ones. */
  page?: string
  title: string
  /** The text shown if there are no rows. */
  empty: string
  /** The text below the list when it has more than `from` rows. */
  end?: [text: string, from: number]
}

export interface Ranking {
  /** Shown above the rows. */
  totals?: { request: (query: RankQuery) => Promise<Figures>, figures: Figure[] }
  figures: Figure[]
  user: SideOfRanking
  team: SideOfRanking
  /** The page that a tap on a person opens, and what its title adds to the person's name. */
  next?: { page: string, suffix: string }
  /** A title longer than `length` is cut, and ends with `rest`. */
  titleLimit?: [length: number, rest: string]
  /** The text above the rows of the page. */
  count?: (rows: number) => string
  /** The first places are the worst, and are shown in red. */
  worst?: boolean
}

function rowsIn<Key extends string>(request: (query: RankQuery) => Promise<{ [key in Key]: RankedRow[] }>, key: Key) {
  return async (query: RankQuery): Promise<RankedRow[]> => (await request(query))?.[key] ?? []
}

const staff = { title: '员工名称', empty: '暂无员工', end: ['没有更多员工', 5] } satisfies Partial<SideOfRanking>
const teams = { title: '团队名称', empty: '暂无团队' } satisfies Partial<SideOfRanking>

export type RankingName = 'time' | 'contributions' | 'studies' | 'intents' | 'risks'

export const rankings: Record<RankingName, Ranking> = {
  time: {
    totals: {
      request: serveStat,
      figures: [{ label: '接待总时长', key: 'serveTotal', unit: '小时' }, { label: '接待平均时长', key: 'avgServeTotal', unit: '小时' }],
    },
    figures: [{ label: '总时长：', key: 'serveTotal' }, { label: '平均时长：', key: 'avgServeTotal' }],
    user: { ...staff, page: 'duration', rows: rowsIn(userRank, 'user') },
    team: { ...teams, page: 'durationt', rows: rowsIn(teamRank, 'team') },
  },
  contributions: {
    totals: {
      request: essayContributeStat,
      figures: [{ label: '贡献总数', key: 'contributeTotal' }, { label: '采纳总数', key: 'acceptTotal' }],
    },
    figures: [{ label: '贡献：', key: 'contributeCount' }, { label: '已采纳：', key: 'acceptCount' }, { label: '话术点：', key: 'speechCount' }],
    user: { ...staff, page: 'modelEssay', rows: rowsIn(essayContributeStatByUser, 'detail') },
    team: { ...teams, page: 'modelEssayt', rows: rowsIn(essayContributeStatByTeam, 'detail') },
    next: { page: 'modelTable', suffix: '员工' },
    titleLimit: [8, ''],
  },
  studies: {
    totals: {
      request: essayLearnStat,
      figures: [{ label: '学习总次数', key: 'learnTotal' }, { label: '平均学习完成率', key: 'completeRate', unit: '%' }],
    },
    figures: [
      { label: '学习次数', key: 'learnCount' },
      { label: '已学范文', key: 'learnedEssayCount' },
      { label: '未学范文', key: 'unLearnEssayCount' },
      { label: '完成率', key: 'completeRate', unit: '%' },
    ],
    user: { ...staff, page: 'modelStudy', rows: rowsIn(essayLearnStatByUser, 'detail') },
    team: { ...teams, page: 'modelStudyt', rows: rowsIn(essayLearnStatByTeam, 'detail') },
    titleLimit: [8, ''],
  },
  intents: {
    figures: [
      { label: '高意向', key: 'highIntentTotal' },
      { label: '已邀约', key: 'inviteTotal' },
      { label: '已复访', key: 'visitedTotal' },
      { label: '未邀约', key: 'unInviteTotal' },
      { label: '高意向占比', key: 'highIntentRate', unit: '%' },
    ],
    user: { title: '员工', empty: '暂无员工', end: ['没有更多员工', 6], page: 'user', rows: async query => await intentStatByUser(query) ?? [] },
    team: { title: '团队', empty: '暂无团队', end: ['没有更多团队', 5], page: 'team', rows: async query => await intentStatByTeam(query) ?? [] },
    next: { page: 'customer', suffix: '客户' },
    count: rows => `全部(${rows})`,
  },
  risks: {
    figures: [{ label: '有效风控：', key: 'validRisk' }, { label: '待复核：', key: 'review' }],
    user: { title: '员工', empty: '暂无用户', end: ['没有更多了', 6], page: 'riskCustomer', rows: rowsIn(riskStatByUser, 'user') },
    team: { title: '团队', empty: '暂无用户', end: ['没有更多了', 6], rows: rowsIn(riskStatByTeam, 'team') },
    next: { page: 'riskList', suffix: '' },
    titleLimit: [8, '...'],
    count: rows => `共${rows}条`,
    worst: true,
  },
}

/** What a tap on a row opens: for a team its people, for a person the page `next`. Undefined if there is no such page. */
export function getRowAction(name: RankingName, side: Side, params: Omit<RankPageParams, 'title'>): ((row: RankedRow) => void) | undefined {
  const { user, next } = rankings[name]
  const people = name === 'risks' ? '' : '员工'
  if (side === 'team')
    return ({ teamId, teamName = '' }) => void openPage(user.page!, { ...params, title: teamName + people, targetTeamIds: [teamId!] })
  if (next)
    return ({ userId, userName = '' }) => void openPage(next.page, { ...params, title: userName + next.suffix, targetUserIds: [userId!] })
}
