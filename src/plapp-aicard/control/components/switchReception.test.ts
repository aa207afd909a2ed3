import type { SaleCard } from '@/api/console'
import { expect, it, vi } from 'vitest'
import { managerEnd, managerStart } from '@/api/console'
import { setSender } from '@/api/endpoint'
import { switchReception } from './switchReception'

vi.mock('@/kit/feedback', () => ({ withLoading: (task: unknown) => task }))

it.each([
  ['starts', 'no reception is running', 0, managerStart],
  ['ends', 'it is running', 1, managerEnd],
  ['ends', 'it could not be ended before', 6, managerEnd],
])('%s a reception if %s', async (_, __, status, { path }) => {
  const urls: string[] = []
  setSender(async ({ url }) => {
    urls.push(url)
    return { code: '0', data: null }
  })
  await switchReception({ id: '1', saleId: '101', status } as SaleCard)
  expect(urls).toEqual([path])
})
