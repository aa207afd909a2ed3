import { withQuery } from '@/kit/query'

export function getCusDetailPath({ id, collaborateId = '' }: { id: string, collaborateId?: string }) {
  return withQuery('/plapp-customer/detail/index', { id, collaborateId, sourceType: 'LIST' })
}
