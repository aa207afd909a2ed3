import type { Team } from '@/api/organization'
import type { Day } from '@/utils/day'
import type { Preset } from '@/utils/presets'
import { toDay } from '@/utils/day'
import { presets } from '@/utils/presets'

/** An empty value asks for all. */
export type Choice = [value: string | number, label: string]

export type Filter = { title: string } & (
  | { kind: 'date' }
  | { kind: 'choice', choices: Choice[] }
  | { kind: 'people', all: string, ownTeams?: true }
)

/** What lists can be narrowed by; a page names the ones that it offers. */
export const filters = {
  dateAll: { title: '日期筛选', kind: 'date' },
  audioStatus: { title: '处理阶段', kind: 'choice', choices: [['', '全部处理阶段'], ['0', '待转写'], ['1', '文本转取中'], ['2', '文本转写成功'], ['5', '文本转取失败']] },
  hasValid: { title: '录音状态', kind: 'choice', choices: [['', '全部录音状态'], ['1', '有效录音'], ['0', '无效录音']] },
  warn: { title: '预警状态', kind: 'choice', choices: [['', '全部'], [1, '已触发'], [0, '未触发']] },
  visitGroup: { title: '是否为来访组录音', kind: 'choice', choices: [['', '全部'], ['1', '是'], ['0', '否']] },
  masterList: { title: '主销', kind: 'people', all: '全部主销' },
  deputyList: { title: '辅销', kind: 'people', all: '全部辅销' },
  userList: { title: '录音所属销售', kind: 'people', all: '全部销售顾问', ownTeams: true },
} satisfies Record<string, Filter>

export type FilterKey = keyof typeof filters
/** The choices of one page: texts, and lists of people. */
export type FilterValues = Record<string, string | number | string[]>

// ── Days ────────────────────────────────────────────────────────────────────

export const dayPresets = ['今日', '昨日', '近1周', '近1月', '近1年'] satisfies Preset[]

/** The first and the last moment of a span, as the servers take them. */
export const momentsOf = ([first, last]: Day[]): [string, string] => first && last ? [`${first} 00:00:00`, `${last} 23:59:59`] : ['', '']

export function dayLabel(from: string, to: string): string {
  if (!from)
    return '全部'
  return dayPresets.find(preset => `${momentsOf(presets[preset](toDay()))}` === `${[from, to]}`) ?? '自定义'
}

// ── People ──────────────────────────────────────────────────────────────────

/** A team chosen whole goes by its name. */
export function peopleLabel(teams: Team[], ids: string[]): string {
  const whole = teams.find(({ userInfoList }) => userInfoList.length && userInfoList.every(({ userId }) => ids.includes(userId)))
  return whole?.teamName ?? teams.flatMap(({ userInfoList }) => userInfoList).find(({ userId }) => ids.includes(userId))?.userName ?? ''
}
