import type { Customer } from '../customers/customers'
import type { TagGroup } from '@/api/visitList'
import { profileFields } from '../customers/customerFields'
import { customers } from '../customers/customers'

/** Fields without options have no tags. */
const fields = profileFields.filter(({ options }) => options)

const valuesOf = ({ profile }: Customer, { key }: typeof fields[number]) => [profile[key]].flat().filter(Boolean)
export const tagsOf = (customer: Customer) => fields.flatMap(field => valuesOf(customer, field).map(value => `${field.id}-${value}`))

/** What is known about customers, as tags for filters. */
export const tagGroups: TagGroup[] = fields.map((field) => {
  const values = [...new Set(customers.flatMap(customer => valuesOf(customer, field)))].sort()
  return { typeId: field.id, typeName: field.title, valueList: values.map(value => ({ valueId: `${field.id}-${value}`, valueName: value })) }
})
