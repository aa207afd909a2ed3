import { expect, it, vi } from 'vitest'
import { createApp, nextTick, ref } from 'vue'
import { cardIsNear, useCockpitCard } from './useCockpitCard'

it('counts a period anew that the user has left and chosen again while the card was off the screen', async () => {
  const [near, period] = [ref(true), ref('today')]
  const request = vi.fn(async (query: object) => query)
  createApp({}).provide(cardIsNear, near).runWithContext(() => useCockpitCard(() => ({ period: period.value }), request))
  near.value = false
  for (const chosen of ['yesterday', 'today']) {
    period.value = chosen
    await nextTick()
  }
  expect(request).toHaveBeenCalledTimes(1)
  near.value = true
  await nextTick()
  expect(request).toHaveBeenCalledTimes(2)
})
