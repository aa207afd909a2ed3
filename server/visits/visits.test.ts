import { expect, it } from 'vitest'
import { visitApi } from '@/api/binding'
import { asUser } from '../core/asUser'
import { modelIdsIn } from '../models/modelOutline'
import { createRecording, recordings } from '../recordings/recordings'
import { addVisit, analyse, bindRecordings, minutesOf, visits } from './visits'

const order = { userId: '101', estateId: '501', customerId: '', assistantIds: ['102'], order: 1, startTime: Date.now() - 7200000 }

it('counts the overlap of two recordings only once, and sorts recordings by time', () => {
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

it('analyses a visit with all models unless the user has chosen some', () => {
  const visit = addVisit(order)
  analyse(visit)
  expect(visit.modelIds).toEqual(modelIdsIn(order.estateId))
})

it('lists the visit that already has the recording, even if the filters exclude it', async () => {
  const bound = visits.find(({ userId, estateId, special }) => userId === '101' && estateId === '501' && special)!
  bindRecordings(bound, ['21020'])
  const chen = await asUser('13600002085')
  const query = { page: 1, size: 10, key: '', hasAudio: '', visitTimeStart: '2020-01-01', visitTimeEnd: '2020-01-03', excludeIds: '', visitSpecial: 0, sort: '' }
  const { content } = await chen(visitApi, { ...query, audioId: '21020' })
  expect(content?.map(({ visit }) => visit.id)).toContain(bound.id)
})
