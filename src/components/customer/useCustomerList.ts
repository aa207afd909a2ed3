import type { CustomerRow } from '@/api/customer'
import { getCustomerList, getCustomerOne } from '@/api/customer'
import { succeeded } from '@/api/endpoint'
import { on } from '@/kit/events'
import { onShow } from '@/kit/pages'
import { customerEvents } from '@/utils/eventNames'
import { usePagedList } from '../list/usePagedList'

type Query = Omit<Parameters<typeof getCustomerList>[0], 'page' | 'size'>

/** A list of customers, page by page. If a customer is changed on another page, their row is loaded again. When the user comes back to this page, the whole list is loaded again. */
export function useCustomerList(query: () => Query, size?: number, cacheKey?: () => string) {
  const customers = usePagedList<CustomerRow>(page => getCustomerList({ ...page, ...query() }), { size, cacheKey })
  onShow(customers.refresh)

  on(customerEvents.UpdateCustomerList, async ({ id }: { id: string }) => {
    if (!customers.list.some(row => row.id === id))
      return
    const reply = await getCustomerOne({ id })
    if (succeeded(reply))
      customers.list = customers.list.map(row => row.id === id ? reply.data : row)
  })

  return customers
}
