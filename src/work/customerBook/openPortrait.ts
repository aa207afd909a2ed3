import type { FilterStep } from './filterHistory'
import type { Group } from '@/api/customer'
import type { Condition, Conditions } from '@/utils/conditions'
import { getConsultant, getGroupDetails, groupConditions } from '@/api/customer'
import { setCommonCache } from '@/api/portraitCache'
import { withLoading } from '@/kit/feedback'
import { navigate, whileHere } from '@/kit/pages'
import { logFailure } from '@/pl-base/utils/log'
import { getEstateInfoSync, getUserInfoSync } from '@/pl-base/utils/storage'
import { describeOptions, excludeConditionsRepetition, isPeriod, valuesWithOther } from '@/utils/conditions'
import { PinGroupEnum } from '@/utils/labels/customer'
import { readJson } from '@/utils/readJson'
import { clearCurrentTempInfo, clearCurrentTemporaryGroupInfo, delTemporaryGroupActionInfo, getActiveConditions, getLastActiveHistKey, getTemporaryGroupInfo, setHistPageList, setLastActiveHistKey, tidyAllHistoryInfo } from './filterHistory'

/** What the server keeps for a portrait page. The page reads it with the key in its address. */
export interface PortraitRecord extends FilterStep {
  title: string
  tenantId?: string
  estateId?: string
  currentUserId?: string
  /** The field of the shared card, if only one card was shared. */
  shareCurrentFieldCode?: string
}

const wholeGroup = (fieldName: string): Condition => ({ fieldFormat: -1, fieldCode: 'xxx', fieldName, values: [] })

/** Adds the names of the chosen options, which conditions of older groups lack. */
async function addDescriptions(conditions: Condition[]): Promise<Condition[]> {
  const lacksDescription = ({ fieldFormat, descVal }: Condition) => Number(fieldFormat) <= 2 && !descVal
  if (!conditions.some(lacksDescription))
    return conditions
  const [{ conditions: fields }, consultants] = await Promise.all([groupConditions(), getConsultant().catch(() => [])])
  const optionsOf = ({ fieldCode }: Condition) => fieldCode === 'user_id' && consultants.length
    ? consultants.map(({ id, name }) => ({ value: id, name }))
    : fields.find(({ filedCode }) => filedCode === fieldCode)?.values ?? []
  const describe = (condition: Condition) => describeOptions(valuesWithOther(condition), optionsOf(condition), condition.otherContent)
  return conditions.map(condition => lacksDescription(condition) ? { ...condition, descVal: describe(condition) } : condition)
}

/** For a group that a user has created, returns its conditions instead of its id. The analytics can use them, and the user can narrow and save them like any filter. */
async function fetchGroupFilter(groupId: string): Promise<FilterStep['tempCondition']> {
  if (PinGroupEnum.some(({ id }) => id === groupId))
    return { groupIds: [groupId], conditions: [] }
  const { conditions = [] } = readJson<Conditions>((await getGroupDetails({ id: groupId })).rule)
  return { groupIds: [], conditions: await addDescriptions(excludeConditionsRepetition(conditions)) }
}

/** Which customers the portrait shows. `updateHistory` changes the history after the server has agreed. */
interface Step { title: string, shown: FilterStep, updateHistory: () => void }

async function createGroupStep({ id: groupId, groupName }: Group): Promise<Step> {
  const shown = { groupId, tempCondition: await fetchGroupFilter(groupId), actionInfo: wholeGroup(groupName) }
  return {
    title: groupName,
    shown,
    updateHistory: () => {
      clearCurrentTempInfo()
      clearCurrentTemporaryGroupInfo()
      setHistPageList(shown)
    },
  }
}

function createHistoryStep(key: string, pages = getTemporaryGroupInfo().pages): Step {
  const { groupId = '0', ...tempCondition } = tidyAllHistoryInfo(key)
  return {
    title: pages[0]?.actionInfo?.fieldName ?? '',
    shown: { groupId, tempCondition, actionInfo: pages.find(page => page.key === key)?.actionInfo },
    updateHistory: () => {
      delTemporaryGroupActionInfo()
      setLastActiveHistKey(key)
    },
  }
}

/** The next page of the history, with what the user has chosen since the last page. Without a new choice, it is the current page again. */
function createNextStep(name: string): Step {
  const { pages, pending } = getTemporaryGroupInfo()
  const current = getLastActiveHistKey() || pages.at(-1)?.key
  if (current && !pending)
    return createHistoryStep(current)
  const tempCondition = getActiveConditions()
  const actionInfo = pending?.conditions.at(-1) ?? wholeGroup(name)
  return {
    title: pages[0]?.actionInfo?.fieldName ?? name,
    shown: { groupId: '0', tempCondition, actionInfo },
    updateHistory: () => {
      clearCurrentTempInfo()
      setHistPageList({ groupId: '0', tempCondition: pending ?? tempCondition, actionInfo }, current)
    },
  }
}

interface Start {
  /** A whole group, instead of the customers that match the current filter. */
  group?: Group
  /** A page of the history. */
  historyKey?: string
  /** The period of the analytics page from which the user comes. */
  period?: Condition
}

function createStep({ group, historyKey, period }: Start): Step | Promise<Step> {
  if (group)
    return createGroupStep(group)
  return historyKey ? createHistoryStep(historyKey) : createNextStep(period ? 'Lumen' : '临时分组')
}

/** Stores on the server what a portrait page shows, and returns the key for the page's address. */
export async function savePortraitRecord(record: Omit<PortraitRecord, 'tenantId' | 'estateId' | 'currentUserId'>): Promise<string> {
  const { id: currentUserId, tenant } = getUserInfoSync()
  const owner = { tenantId: tenant.id, estateId: getEstateInfoSync().id, currentUserId }
  return (await setCommonCache({ ...owner, cacheStr: JSON.stringify({ ...owner, ...record }) })).key
}

/**
 * Opens a portrait, from a list, a group, the analytics or the history.
 * The filter and its history change only after the server has stored the record.
 */
export async function openPortrait(start: Start = {}): Promise<void> {
  const { period } = start
  try {
    const opened = await whileHere(withLoading(async () => {
      const { title, shown, updateHistory } = await createStep(start)
      const { groupIds = [], conditions = [] } = shown.tempCondition
      const tempCondition = {
        groupIds: groupIds.length ? groupIds : ['0'],
        conditions: period ? [...conditions.filter(condition => !isPeriod(condition)), period] : conditions,
      }
      return { key: await savePortraitRecord({ ...shown, title: period ? 'Lumen' : title, tempCondition }), updateHistory }
    }, { mask: true }))
    if (!opened)
      return
    opened.updateHistory()
    await navigate('/plapp-customer/portrait/index', { key: opened.key, type: period && 'lumen' })
  }
  catch (error) {
    logFailure('portrait', error)
  }
}
