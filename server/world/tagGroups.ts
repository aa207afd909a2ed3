import type { Customer, Profile } from './customers'
import type { TagGroup } from '@/api/visitList'
import { customers } from './customers'

const names: Record<keyof Profile, string> = { purpose: '购房目的', rooms: '意向户型', budget: '购房预算', concerns: '客户关注点', home: '现住地', work: '工作地', family: '家庭结构', bought: '置业次数' }
const keys = Object.keys(names) as (keyof Profile)[]

const valuesOf = ({ profile }: Customer, key: keyof Profile) => [profile[key]].flat()
export const tagsOf = (customer: Customer) => keys.flatMap(key => valuesOf(customer, key).map(value => `${key}-${value}`))

/** What is known of customers, as tags to filter by. */
export const tagGroups: TagGroup[] = keys.map((key) => {
  const values = [...new Set(customers.flatMap(customer => valuesOf(customer, key)))].sort()
  return { typeId: key, typeName: names[key], valueList: values.map(value => ({ valueId: `${key}-${value}`, valueName: value })) }
})
