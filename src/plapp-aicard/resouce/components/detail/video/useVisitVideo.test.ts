import { expect, it, vi } from 'vitest'
import { effectScope, nextTick, reactive } from 'vue'
import { setSender } from '@/api/endpoint'
import { fetchStreamAddressApi, heavenlEye } from '@/api/visitVideo'
import { useVisitVideo } from './useVisitVideo'

vi.mock('@/pl-base/playback', () => ({ backgroundPlayer: { on: () => {} }, playback: {} }))

it('shows the video from the last jump on, even if the stream for an earlier jump is ready later', async () => {
  const point = { startTime: '2026-01-05 10:00:00', endTime: '2026-01-05 10:10:00' }
  const answers: (() => void)[] = []
  setSender(({ url, input }) => {
    if (url !== fetchStreamAddressApi.path)
      return Promise.resolve({ code: '0', data: url === heavenlEye.path || { videoTimeAxisList: [{ ...point, locations: [point] }] } })
    const { startTime } = input as { startTime: string }
    return new Promise(resolve => answers.push(() => resolve({ code: '0', data: { streamAddress: startTime } })))
  })
  const recording = reactive({ ...point, id: '' })
  const transcript = reactive({ position: 0 })
  const video = effectScope().run(() => useVisitVideo(() => recording as never, transcript as never, { rate: 1 } as never))!
  recording.id = '2001'
  await expect.poll(() => answers.length).toBe(1)
  for (const position of [60000, 120000]) {
    transcript.position = position
    await nextTick()
  }
  answers.reverse().forEach(answer => answer())
  await expect.poll(() => video.picture?.src).toContain('10:02:00')
})
