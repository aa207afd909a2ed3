import type { StageSound } from './stageSounds'
import { expect, it, vi } from 'vitest'
import { findSound, stageSounds } from './stageSounds'

const stored = new Map<string, unknown>()
vi.mock('@/kit/storage', () => ({ get: (key: string) => stored.get(key), set: (key: string, value: unknown) => stored.set(key, value) }))
vi.mock('@/pl-base/utils/storage', () => ({ persistPrefix: '', getToken: () => 'known', getUserInfoSync: () => ({ id: '101' }) }))

it('finds only the user\'s own recording of the same customer, visit and stage', () => {
  const own = { userId: '101', tavoId: '1', visitId: '7', stage: 2, file: 'talk.webm' }
  const others = [{ userId: '102' }, { tavoId: '2' }, { visitId: '8' }, { stage: 1 }, { file: undefined }]
  for (const [at, other] of [...others, {}].entries())
    stageSounds.save({ ...own, ...other, id: String(at), startTime: at } as StageSound)
  expect(findSound(own)?.id).toBe(String(others.length))
})
