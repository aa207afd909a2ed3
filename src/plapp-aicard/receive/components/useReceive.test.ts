import { expect, it } from 'vitest'
import { effectScope } from 'vue'
import { setSender } from '@/api/endpoint'
import { useReceive } from './useReceive'

it('shows the answer to a refresh even if the next refresh has already begun', async () => {
  let looks = 0
  setSender(async ({ url }) => {
    if (url.includes('/running') && ++looks > 1)
      await new Promise(() => {})
    return { code: '0', data: url.includes('/status') ? { type: 'open_audio' } : { id: 'r1' } }
  })
  const scope = effectScope()
  const receive = scope.run(useReceive)!
  receive.refresh()
  receive.refresh()
  await expect.poll(() => receive.current?.id).toBe('r1')
  scope.stop()
})
