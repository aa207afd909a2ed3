import { expect, it } from 'vitest'
import { effectScope } from 'vue'
import { setSender } from '@/api/endpoint'
import { useServerReception } from './useServerReception'

it('shows the answer to a refresh even if the next refresh has already begun', async () => {
  let looks = 0
  setSender(async ({ url }) => {
    if (url.includes('/running') && ++looks > 1)
      await new Promise(() => {})
    return { code: '0', data: url.includes('/status') ? { type: 'open_audio' } : { id: 'r1' } }
  })
  const scope = effectScope()
  const reception = scope.run(useServerReception)!
  reception.refresh()
  reception.refresh()
  await expect.poll(() => reception.current?.id).toBe('r1')
  scope.stop()
})

it('ends only the reception that the user wanted to end, not the next one', async () => {
  let running = 'r1'
  const ended: string[] = []
  setSender(async ({ url }) => {
    if (url.includes('/close'))
      ended.push(url)
    return { code: '0', data: url.includes('/status') ? { type: 'open_audio' } : { id: running } }
  })
  const scope = effectScope()
  const reception = scope.run(useServerReception)!
  await reception.refresh()
  running = 'r2'
  await reception.refresh()
  await reception.finish('r1')
  await reception.finish('r2')
  expect(ended).toEqual([expect.stringContaining('r2')])
  scope.stop()
})
