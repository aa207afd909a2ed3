import type { Condition, Conditions } from '@/utils/conditions'
import { pageStack } from '@/kit/pages'
import { get, set } from '@/kit/storage'
import { getWorkplaceKey } from '@/pl-base/utils/storage'
import { hasCriteria, mergeSets } from '@/utils/conditions'
import { isRecord } from '@/utils/types'

/**
 * What this phone remembers of the filters in the customer book. The temporary group is the set of conditions that
 * the user has put together. Portrait pages that are opened from it make a history: each page adds its conditions
 * to those of the pages before it. What the user chooses on the current page is pending until the next page opens.
 * Each user has one such state in each project, and a second one for the analytics.
 */
export interface FilterStep {
  /** The group from which this step starts; "0" is the temporary group. */
  groupId: string
  tempCondition: Partial<Conditions>
  /** What this step added. */
  actionInfo?: Condition
}

interface Page extends FilterStep {
  key: string
  /** The keys of the pages from which this page was reached, in the order in which they were opened. */
  relation: string[]
}

export interface History {
  pages: Page[]
  /** Conditions that the user has chosen on the current page. */
  pending?: Conditions
  /** The key of the page that was reopened last. The next page continues from it. */
  lastActiveKey: string
}

interface Kept { temp: FilterStep, hist: History }

const KEY = '_AI_CUSTOMER_TEMPORARY_GROUP'

type FilterArea = 'book' | 'figures'
let forcedArea: FilterArea | undefined
/** The pages of the analytics, and portraits opened from them, use the second state. */
const isOfFigures = ({ path, query }: ReturnType<typeof pageStack>[number]) => path.startsWith('/plapp-lumen/') || query.type === 'lumen'
const currentArea = () => forcedArea ?? (pageStack().some(isOfFigures) ? 'figures' : 'book')
const nameOf = (kind: keyof Kept) => `${kind}_${getWorkplaceKey()}${currentArea() === 'figures' ? '_figures' : ''}`

/** If these lists are missing, another version of the app has written the state: it is ignored. */
const validators: { [Kind in keyof Kept]: (stored: Partial<Kept[Kind]>) => boolean } = {
  temp: ({ tempCondition }) => isRecord(tempCondition),
  hist: ({ pages }) => Array.isArray(pages) && pages.every(page => isRecord(page.tempCondition) && Array.isArray(page.relation)),
}
function read<Kind extends keyof Kept>(kind: Kind): Kept[Kind] | undefined {
  const stored = get<Record<string, Kept[Kind]>>(KEY)?.[nameOf(kind)]
  return isRecord(stored) && validators[kind](stored) ? stored : undefined
}
const write = <Kind extends keyof Kept>(kind: Kind, value?: Kept[Kind]) => set(KEY, { ...get<object>(KEY), [nameOf(kind)]: value })

/** Lets `work` read and change the filter of `area`, whichever page is open. */
export function withFilterOf(area: FilterArea, work: () => void): void {
  const before = forcedArea
  forcedArea = area
  try {
    work()
  }
  finally {
    forcedArea = before
  }
}

/** Copies the current filter to `area`, and then runs `work` like `withFilterOf`. */
export function copyFilterTo(area: FilterArea, work = () => {}): void {
  const [temp, hist] = [read('temp'), read('hist')]
  withFilterOf(area, () => {
    write('temp', temp)
    write('hist', hist)
    work()
  })
}

// ── The temporary group ─────────────────────────────────────────────────────

export const getTempGroupInfo = () => read('temp')
export const setTempGroupInfo = (entry: FilterStep) => write('temp', entry)
export const clearCurrentTempInfo = () => write('temp')
export const tidyTempGroup = () => mergeSets(getTempGroupInfo()?.tempCondition)

// ── The history of pages ────────────────────────────────────────────────────

export const getTemporaryGroupInfo = (): History => read('hist') ?? { pages: [], lastActiveKey: '' }
const change = (changes: Partial<History>) => write('hist', { ...getTemporaryGroupInfo(), ...changes })

/** The keys of all pages in the history; empty while there is none. */
export const getTemporaryGroupInfoKeys = () => getTemporaryGroupInfo().pages.map(({ key }) => key)
export const getLastActiveHistKey = () => getTemporaryGroupInfo().lastActiveKey
export const setLastActiveHistKey = (lastActiveKey = '') => change({ lastActiveKey })
export const clearCurrentTemporaryGroupInfo = () => write('hist')

/** Adds a page to the history, after the page `parentKey` or else after the last one. Clears the pending conditions, so `entry` should contain them. */
export function setHistPageList(entry: FilterStep, parentKey = ''): void {
  const { pages } = getTemporaryGroupInfo()
  const latest = Math.max(0, ...pages.map(({ key }) => Number(key.slice('history_'.length))))
  const parent = parentKey || pages.at(-1)?.key
  const relation = parent ? [...pages.find(({ key }) => key === parent)?.relation ?? [], parent] : []
  const page = { ...entry, relation, key: `history_${Math.max(Date.now(), latest + 1)}` }
  write('hist', { pages: [...pages, page], lastActiveKey: '' })
}

export const delHistoryByKey = (removed: string) => change({ pages: getTemporaryGroupInfo().pages.filter(({ key }) => key !== removed) })

export const setTemporaryGroupInfo = ({ tempCondition }: Pick<FilterStep, 'tempCondition'>) => change({ pending: mergeSets(tempCondition) })
export const delTemporaryGroupActionInfo = () => change({ pending: undefined })

/** The conditions of a page, together with those of the pages from which it was reached. Without a key, it is the last page. */
export function tidyAllHistoryInfo(historyKey = ''): Conditions & { groupId?: string } {
  const { pages } = getTemporaryGroupInfo()
  const page = historyKey ? pages.find(({ key }) => key === historyKey) : pages.at(-1)
  const chain = pages.filter(({ key }) => key === page?.key || page?.relation.includes(key))
  return { ...mergeSets(...chain.map(({ tempCondition }) => tempCondition)), groupId: chain.at(-1)?.groupId }
}

/** Like `tidyAllHistoryInfo`, but with the pending conditions. */
export const getActionAndTemp = (historyKey = '') => mergeSets(tidyAllHistoryInfo(historyKey), getTemporaryGroupInfo().pending)

/** The conditions that filter the customers now: in the customer book, in the analytics and in the portrait. */
export function getActiveConditions(): Conditions {
  const { conditions, ...set } = getTemporaryGroupInfoKeys().length ? getActionAndTemp(getLastActiveHistKey()) : tidyTempGroup()
  return { ...set, conditions: conditions.filter(hasCriteria) }
}

const ALL_CUSTOMERS = ['0', '1']
/** The chosen groups, without those that contain all customers. */
export const groupsOf = ({ groupIds }: Conditions) => groupIds.filter(id => !ALL_CUSTOMERS.includes(String(id)))
export const isFilter = (set: Conditions) => set.conditions.length + groupsOf(set).length > 0

/** The current page, and the page from which it was reached. */
function getCurrentPage() {
  const { pages, pending, lastActiveKey } = getTemporaryGroupInfo()
  const page = pages.find(({ key }) => key === lastActiveKey) ?? pages.at(-1)
  return { pages, page, pending, before: page?.relation.findLast(key => pages.some(other => other.key === key)) }
}

export function canStepBack(): boolean {
  const { page, pending, before } = getCurrentPage()
  return Boolean(page && (pending || before))
}

/** Undoes the last choice: the pending conditions or, without any, the current page. */
export function stepBack(): void {
  const { pages, page, pending, before } = getCurrentPage()
  if (pending)
    delTemporaryGroupActionInfo()
  else if (before)
    write('hist', { pages: pages.filter(other => other !== page), lastActiveKey: before })
}

/** Ends the history if the user has only looked at one portrait, and chosen nothing there: the filter stays as it was. Returns the group that the portrait showed. */
export function endPortraitPreview(): string | undefined {
  const { pages: [only, ...others], pending } = getTemporaryGroupInfo()
  if (!only || others.length || pending)
    return
  clearCurrentTemporaryGroupInfo()
  if (only.groupId === '0' && isFilter(mergeSets(only.tempCondition)))
    setTempGroupInfo(only)
  return only.groupId
}

/** Clears the current filter, and also the filter of the customer book if both are the same. */
export function clearFilter(): void {
  const dropped = JSON.stringify(getActiveConditions())
  for (const area of [currentArea(), 'book'] as const) {
    withFilterOf(area, () => {
      if (JSON.stringify(getActiveConditions()) !== dropped)
        return
      clearCurrentTemporaryGroupInfo()
      clearCurrentTempInfo()
    })
  }
}

/** Removes a deleted group from the filter and its history. */
export function forgetGroup(id: string): void {
  const without = <Set extends Partial<Conditions>>(set: Set): Set => ({ ...set, groupIds: set.groupIds?.filter(other => other !== id) })
  const withoutGroup = <Own extends FilterStep>(entry: Own): Own => ({ ...entry, tempCondition: without(entry.tempCondition) })
  const temp = getTempGroupInfo()
  if (temp)
    setTempGroupInfo(withoutGroup(temp))
  const { pages, pending } = getTemporaryGroupInfo()
  if (pages.length)
    change({ pages: pages.map(withoutGroup), pending: pending && without(pending) })
}
