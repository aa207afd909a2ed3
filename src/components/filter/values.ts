import type { Choice, FilterKey } from './filters'
import type { Team, TeamMember } from '@/api/organization'
import type { TagGroup } from '@/api/visitList'
import type { Preset } from '@/utils/presets'
import { toDay, toTimeRange } from '@/utils/day'
import { presets } from '@/utils/presets'
import { startOfToday } from '@/utils/today'
import { filterOf } from './filters'

/**
 * The chosen values, by field. Choices: a value, or a list if several may be chosen; people: their ids;
 * ranges: the lowest and the highest value. An empty text or list means no filter. The page may add its own fields.
 */
export type FilterValues = Record<string, any>
/** For lists whose fields have other names, such as `{ startTime: 'fromDate' }`. */
export type FieldNames = Partial<Record<FilterKey | 'startTime' | 'endTime', string>>

/** The options of some filters come from the project. */
export interface FilterSources { teams?: Team[], tagGroups?: TagGroup[] }

// ── Days ────────────────────────────────────────────────────────────────────

export const dayPresets = ['今日', '昨日', '近1周', '近1月', '近1年'] as const satisfies Preset[]

export const periodOf = (preset: typeof dayPresets[number]) => toTimeRange(presets[preset](toDay(startOfToday())))

export function presetOf(start: string, end: string) {
  return dayPresets.find((preset) => {
    const [first, last] = periodOf(preset)
    return first === start && last === end
  })
}

// ── Choices ─────────────────────────────────────────────────────────────────

export const listOf = (value: unknown): unknown[] => [value ?? ''].flat().filter(entry => entry !== '')

/** Tag points are offered for the chosen groups. */
export function optionsOf(key: FilterKey, values: FilterValues, { tagGroups = [] }: FilterSources): Choice[] {
  const { options = [], tags } = filterOf(key)
  if (tags === 'groups')
    return [...options, ...tagGroups.map(({ typeId, typeName }) => ({ value: typeId, label: typeName }))]
  if (tags === 'values') {
    const groups = tagGroups.filter(({ typeId }) => listOf(values.portraitTypeIds).includes(typeId))
    const points = groups.flatMap(({ valueList }) => valueList)
    return [...options, ...points.map(({ valueId, valueName }) => ({ value: valueId, label: valueName }))]
  }
  return options
}

/** The first team whose members are all chosen. */
export function findSelectedTeam(ids: unknown[], teams?: Team[]): Team | undefined {
  return teams?.find(({ userInfoList }) => userInfoList?.length && userInfoList.every(({ userId }) => ids.includes(userId)))
}

export function findSelectedMembers(ids: unknown[], teams?: Team[]): TeamMember[] {
  const members = teams?.flatMap(({ userInfoList }) => userInfoList ?? []) ?? []
  return members.filter(({ userId }) => ids.includes(userId))
}

// ── Chips ───────────────────────────────────────────────────────────────────

export interface Chip { key: FilterKey, label: string, chosen: boolean }

/** The name of the first team whose members are all chosen, or else of the first chosen person. */
function peopleText(ids: unknown[], teams?: Team[]): string | undefined {
  return findSelectedTeam(ids, teams)?.teamName ?? findSelectedMembers(ids, teams)[0]?.userName
}

export function chipOf(key: FilterKey, values: FilterValues, fields: FieldNames, sources: FilterSources): Chip {
  const { title, kind, label, all, max = 100 } = filterOf(key)
  const value = values[fields[key] ?? key]
  const [start, end] = [values[fields.startTime ?? 'startTime'], values[fields.endTime ?? 'endTime']]
  switch (kind) {
    case 'date': {
      const unchosen = all ? '全部' : '今日'
      return { key, label: start ? presetOf(start, end) ?? '自定义' : unchosen, chosen: Boolean(start) }
    }
    case 'people':
      return { key, label: peopleText(listOf(value), sources.teams) ?? label!, chosen: listOf(value).length > 0 }
    case 'range': {
      // A range that is empty, or that contains all values, filters nothing.
      const [low = 0, high = 0] = listOf(value) as number[]
      return { key, label: label ?? title, chosen: low > 0 || (high > 0 && high < max) }
    }
    default: {
      const options = optionsOf(key, values, sources)
      const chosen = options.find(option => listOf(value).includes(option.value))
      return { key, label: chosen?.label ?? label ?? options[0]!.label, chosen: Boolean(chosen) }
    }
  }
}

// ── Changes ─────────────────────────────────────────────────────────────────

/** The values when nothing is chosen; a date filter that must have days falls back to today. */
export function getEmptyValues(values: FilterValues, keys: FilterKey[], fields: FieldNames): FilterValues {
  const emptyFields = Object.entries(values).map(([field, value]) => [field, Array.isArray(value) ? [] : ''])
  const result: FilterValues = Object.fromEntries(emptyFields)
  if (keys.includes('date'))
    [result[fields.startTime ?? 'startTime'], result[fields.endTime ?? 'endTime']] = periodOf('今日')
  return result
}

/** Why the user cannot search with this choice; empty if they can. */
export function problemOf(key: FilterKey, values: FilterValues, fields: FieldNames): string {
  const { kind, title } = filterOf(key)
  if (kind === 'date' && [values[fields.startTime ?? 'startTime'], values[fields.endTime ?? 'endTime']].includes(null))
    return '请选择时间段范围'
  const [low, high] = kind === 'range' ? values[fields[key] ?? key] ?? [] : []
  return high && low > high ? `请填写正确的${title}区间` : ''
}
