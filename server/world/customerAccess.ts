import type { Customer } from './customers'
import type { Me } from './sessions'
import { refuse } from '../http'
import { customerOf } from './customers'
import { personOf } from './people'

const placeOf = (person: Me['person'] | undefined, estateId: string) => person?.posts.flatMap(({ estates }) => estates).find(estate => estate.estateId === estateId)

/** Consultants look after their own customers and may see those of their team; all others handle the whole project. */
export function authorityOver({ person }: Me, { estateId, consultantId }: Customer): 'EDIT' | 'VIEW' | 'NONE' {
  const place = placeOf(person, estateId)
  if (!place)
    return 'NONE'
  if (place.role !== 'consultant' || consultantId === person.id)
    return 'EDIT'
  return place.teamId && place.teamId === placeOf(personOf(consultantId), estateId)?.teamId ? 'VIEW' : 'NONE'
}

/** By the id of any of the systems. */
export function customerFor(me: Me, id: string): Customer {
  const customer = customerOf(id)
  return customer && authorityOver(me, customer) !== 'NONE' ? customer : refuse('暂无权限')
}

export function customerToEdit(me: Me, id: string): Customer {
  const customer = customerFor(me, id)
  return authorityOver(me, customer) === 'EDIT' ? customer : refuse('没有编辑该客户的权限')
}
