import { expect, it } from 'vitest'
import { areasOfTraces, timelineOf } from './timeline'

const at = (time: string) => `2026-05-15 ${time}`
const stretch = (from: string, to: string) => ({ startTime: at(from), endTime: at(to) })

it('starts each camera\'s part where the part before it ended', () => {
  const traces = [stretch('10:00:00', '10:05:00'), stretch('10:04:00', '10:08:00'), stretch('10:05:00', '10:07:00'), stretch('10:09:00', '10:09:00'), stretch('10:10:00', '10:11:00')]
  expect(areasOfTraces(traces).map(({ region, startTime, locations }) => [region, startTime, locations![0]!.videoPlayTime])).toEqual([
    ['点位0', at('10:00:00'), 0],
    ['点位1', at('10:05:00'), 60],
    ['点位4', at('10:10:00'), 0],
  ])
})

it('drops areas outside the recording, and extends the first and last to its ends only if cameras have reported them', () => {
  const areas = [stretch('10:04:00', '10:09:00'), stretch('10:00:05', '10:03:00'), stretch('11:00:00', '11:01:00')]
  const recording = stretch('10:00:00', '10:10:00')
  const times = (isNewMode: boolean) => timelineOf(areas, recording, isNewMode).areas.map(({ startTime, endTime }) => [startTime, endTime])
  expect(times(false)).toEqual([[at('10:00:00'), at('10:03:00')], [at('10:04:00'), at('10:10:00')]])
  expect(times(true)).toEqual([[at('10:00:05'), at('10:03:00')], [at('10:04:00'), at('10:09:00')]])
})
