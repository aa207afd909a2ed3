import { expect, it, vi } from 'vitest'
import { setSender } from '@/api/endpoint'
import { getEstateInfoSync, setEstateInfoSync } from '../utils/storage'
import { combineSwitchEstate } from './workspace'

const stored = vi.hoisted(() => new Map<string, unknown>())
vi.mock('@/kit/storage', () => ({
  get: (key: string) => stored.get(key),
  set: (key: string, value: unknown) => stored.set(key, value),
  remove: (key: string) => stored.delete(key),
}))

it('returns the server\'s reason for refusing a project, and keeps the current project', async () => {
  setEstateInfoSync({ id: '501' })
  const refusal = { code: '5', msg: '项目已停用' }
  setSender(async () => ({ ...refusal, data: null }))
  expect(await combineSwitchEstate({ projectId: '502' })).toMatchObject(refusal)
  expect(getEstateInfoSync().id).toBe('501')
})
