import type { useAnalyticsScope } from '../../components/scope'
import type { Condition } from '@/utils/conditions'
import { relaunch } from '@/kit/pages'
import { withQuery } from '@/kit/query'
import { verifyEstateByProduction } from '@/pl-base/session/rights'
import { periodCondition } from '@/utils/conditions'
import { copyFilterTo, getTemporaryGroupInfoKeys, setTempGroupInfo, setTemporaryGroupInfo } from '@/work/customerBook/filterHistory'

/** True when the figures are about the customers of a portrait. A new choice is then added to the filter history of that portrait. */
export const isGrouping = () => getTemporaryGroupInfoKeys().length > 0

export const NOT_SUPPORTED_YET = '暂不支持穿透，敬请期待'

/** Tells the server that the user has chosen this condition. */
const markAsChosen = (condition: Condition) => ({ ...condition, field: condition.fieldName, isChange: true })

/** A condition that belongs to a figure, and narrows the customers that the page counts. `descVal`: the choice in words for the user. */
export function createCondition(code: string, name: string, values: Condition['values'], descVal = ''): Condition {
  return markAsChosen({ fieldCode: code, filedCode: code, fieldName: name, filed: name, fieldFormat: 2, values, descVal, narrows: true })
}

export interface People { ids: string[], names: string }
type Scope = ReturnType<typeof useAnalyticsScope>

/** Opens the customer book with the customers behind a figure: those whom the page counts, and who also meet the figure's conditions. */
export async function openCustomers({ filter, period }: Scope, figureConditions: Condition[], { ids, names }: People): Promise<void> {
  const conditions = [
    markAsChosen(periodCondition(period.value.dates)),
    ...figureConditions,
    ...ids.length ? [createCondition('user_id', '销售顾问筛选', ids, names)] : [],
  ]
  const { groupIds, conditions: others } = filter.value.tempCondition
  const tempCondition = { groupIds: groupIds.map(String), conditions: [...others as Condition[], ...conditions] }
  const entry = { groupId: '0', tempCondition }
  copyFilterTo('book', () => isGrouping() ? setTemporaryGroupInfo(entry) : setTempGroupInfo(entry))
  await relaunch('/plapp-customer/customer/index')
}

/** The query holds several ids as one text, with "、" between them. */
const joinIds = (ids: string[]) => ids.join('、') || undefined

export interface Recordings { visitSpecial: 0 | 1, visitTimerStr?: string }

export function openRecordings({ period }: Scope, filter: Recordings, { ids }: People) {
  const [startTime, endTime] = period.value.dates
  const query = { startTime, endTime, majorUserIdsStr: joinIds(ids), ...filter }
  return verifyEstateByProduction({ production: 'card', redirectUrl: withQuery('/plapp-aicard/aiCard/cardList', query) })
}

/** Opens the list with all tables, whether they are filled in or not. */
export function openAssessments({ period }: Scope, { ids }: People) {
  const [startTime, endTime] = period.value.dates
  const query = { startTime, endTime, dizevAllUserIdsStr: joinIds(ids), dizevHasStatusStr: '1、0' }
  return verifyEstateByProduction({ production: 'dizev', redirectUrl: withQuery('/plapp-beta/customerTrim/index', query) })
}
