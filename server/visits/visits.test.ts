import { expect, it } from 'vitest'
import { recording, recordings } from '../recordings/recordings'
import { addVisit, minutesOf } from './visits'

it('counts a talk once that two badges have heard', () => {
  const startTime = Date.now() - 7200000
  const visit = addVisit({ userId: '101', estateId: '501', customerId: '', assistantIds: ['102'], order: 1, startTime })
  const minutes = [[5, 35], [0, 30], [40, 50]] as const
  visit.recordingIds = minutes.map(([from, to]) => {
    const heard = recording(`heard-${from}`, '', '101', startTime + from * 60000, { duration: (to - from) * 60000 })
    recordings.push(heard)
    return heard.id
  })
  expect(minutesOf(visit)).toBe(45)
})
