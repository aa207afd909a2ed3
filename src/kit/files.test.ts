import { expect, it, vi } from 'vitest'
import { toFile } from './files'

it('creates no object URL for a file that is never shown', async () => {
  const hold = vi.spyOn(URL, 'createObjectURL')
  const file = toFile('户型图', 'plan.txt')
  expect(await (await file.slice(0, file.size)).text()).toBe('户型图')
  file.remove()
  expect(hold).not.toHaveBeenCalled()
})
