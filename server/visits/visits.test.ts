import { expect, it } from 'vitest'
import { modelIdsIn } from '../models/modelOutline'
import { recording, recordings } from '../recordings/recordings'
import { addVisit, analyse, bindRecordings, minutesOf } from './visits'

const order = { userId: '101', estateId: '501', customerId: '', assistantIds: ['102'], order: 1, startTime: Date.now() - 7200000 }

it('counts a talk once that two badges have heard, and lists its parts as they were spoken', () => {
  const visit = addVisit(order)
  const minutes = [[5, 35], [0, 30], [40, 50]] as const
  bindRecordings(visit, minutes.map(([from, to]) => {
    const heard = recording(`heard-${from}`, '', '101', order.startTime + from * 60000, { duration: (to - from) * 60000 })
    recordings.push(heard)
    return heard.id
  }))
  expect(visit.recordingIds).toEqual(['heard-0', 'heard-5', 'heard-40'])
  expect(minutesOf(visit)).toBe(45)
})

it('is judged by all models at first, where nobody has chosen any', () => {
  const visit = addVisit(order)
  analyse(visit)
  expect(visit.modelIds).toEqual(modelIdsIn(order.estateId))
})
