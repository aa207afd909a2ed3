import { expect, it } from 'vitest'
import { modelIdsIn } from '../models/modelOutline'
import { recording, recordings } from '../recordings/recordings'
import { addVisit, analyse, minutesOf } from './visits'

const order = { userId: '101', estateId: '501', customerId: '', assistantIds: ['102'], order: 1, startTime: Date.now() - 7200000 }

it('counts a talk once that two badges have heard', () => {
  const visit = addVisit(order)
  const minutes = [[5, 35], [0, 30], [40, 50]] as const
  visit.recordingIds = minutes.map(([from, to]) => {
    const heard = recording(`heard-${from}`, '', '101', order.startTime + from * 60000, { duration: (to - from) * 60000 })
    recordings.push(heard)
    return heard.id
  })
  expect(minutesOf(visit)).toBe(45)
})

it('is judged by all models at first, where nobody has chosen any', () => {
  const visit = addVisit(order)
  analyse(visit)
  expect(visit.modelIds).toEqual(modelIdsIn(order.estateId))
})
