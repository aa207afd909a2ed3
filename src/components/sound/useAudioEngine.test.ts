import type { Player } from '@/kit/sound/player'
import { expect, it, vi } from 'vitest'
import { createApp, effectScope } from 'vue'
import { useAudioEngine } from './useAudioEngine'

vi.mock('@/kit/sound/player', () => ({}))

it('plays nothing for a page that has closed, and leaves the sound of the next page alone', () => {
  const player = { src: '', on: () => {}, seek: () => {}, stop: () => {}, release: () => {}, play: vi.fn() }
  const [closed, next] = ['/first.mp3', '/second.mp3'].map((url) => {
    const scope = effectScope()
    const audio = createApp({}).runWithContext(() => scope.run(() => useAudioEngine(() => url, { player: player as unknown as Player })))!
    return { scope, audio }
  })
  closed!.scope.stop()
  next!.audio.play()
  closed!.audio.play()
  expect(player.src).toBe('/second.mp3')
  expect(player.play).toHaveBeenCalledTimes(1)
})
