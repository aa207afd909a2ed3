import { expect, it } from 'vitest'
import { visitApi } from '@/api/binding'
import { asUser } from '../core/asUser'
import { modelIdsIn } from '../models/modelOutline'
import { createRecording, recordings } from '../recordings/recordings'
import { addVisit, analyse, bindRecordings, minutesOf, visits } from './visits'

const order = { userId: '101', estateId: '501', customerId: '', assistantIds: ['102'], order: 1, startTime: Date.now() - 7200000 }

it('counts a talk once that two badges have heard, and lists its parts as they were spoken', () => {
  const visit = addVisit(order)
  const minutes = [[5, 35], [0, 30], [40, 50]] as const
  bindRecordings(visit, minutes.map(([from, to]) => {
    const heard = createRecording(`heard-${from}`, '', '101', order.startTime + from * 60000, { duration: (to - from) * 60000 })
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

it('lists a visit that has the recording, also a special one of another day, so that it can be taken from there', async () => {
  const bound = visits.find(({ userId, estateId, special }) => userId === '101' && estateId === '501' && special)!
  bindRecordings(bound, ['21020'])
  const chen = await asUser('13600002085')
  const query = { page: 1, size: 10, key: '', hasAudio: '', visitTimeStart: '2020-01-01', visitTimeEnd: '2020-01-03', excludeIds: '', visitSpecial: 0, sort: '' }
  const { content } = await chen(visitApi, { ...query, audioId: '21020' })
  expect(content?.map(({ visit }) => visit.id)).toContain(bound.id)
})
