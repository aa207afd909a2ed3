import type { Me } from '../account/sessions'
import type { Customer } from '../customers/customers'
import type { Condition, Conditions } from '@/utils/conditions'
import { isPeriod } from '@/utils/conditions'
import { readJson } from '@/utils/readJson'
import { personOf } from '../account/people'
import { LimitedMap } from '../core/limitedMap'
import { refuse } from '../core/refusal'
import { customersInGroup } from '../customers/customerGroups'

interface Choice { tempCondition: Partial<Conditions>, shareCurrentFieldCode: string }

/** `me`: the user who made the choice. Everybody who has the key sees the figures of the customers whom this user has chosen, and of no others. */
export const cachedChoices = new LimitedMap<string, { me: Me, cacheStr: string }>(1000)

export const cacheOf = (key: string) => cachedChoices.get(key) ?? refuse('内容已失效')

/** The user who made the choice. If this user has left the company since, the key no longer works. */
function maker({ me }: { me: Me }): Me {
  const post = personOf(me.userId)?.posts.find(({ tenantId, userStatus }) => tenantId === me.tenantId && userStatus)
  return post ? { ...me, post } : refuse('内容已失效')
}

interface Chosen { customers: Customer[], conditions: Condition[], shows: (fieldCode: string) => boolean }

/** The customers whose figures a key shows. Viewers can only change the period. */
export function resolveChoice(key: string, added: Condition[] = []): Chosen {
  const record = cacheOf(key)
  const { tempCondition = {}, shareCurrentFieldCode } = readJson<Choice>(record.cacheStr)
  const conditions = [...(tempCondition.conditions ?? []).filter(condition => !isPeriod(condition)), ...added.filter(isPeriod).slice(0, 1)]
  return {
    customers: customersInGroup(maker(record), '0', { ...tempCondition, conditions }),
    conditions,
    shows: fieldCode => !shareCurrentFieldCode || shareCurrentFieldCode === fieldCode,
  }
}
