import { expect, it } from 'vitest'
import { recordings } from '../recordings/recordings'
import { addVisit, lengthOf } from '../visits/visits'
import { beginReception, changeEnd } from './receptions'
import { endReception, waitingOf } from './waiting'

it.each([0, 1])('counts a reception only up to its corrected end (other recordings in the visit: %i)', (count) => {
  const [consultant, startTime] = [{ userId: '101', estateId: '501' }, Date.now() - 3600000]
  const [own, ...others] = recordings.slice(0, 1 + count)
  const visit = addVisit({ ...consultant, customerId: '', assistantIds: [], order: 1, startTime: startTime + 600000 })
  visit.recordingIds = [own!, ...others].map(({ id }) => id)
  const reception = Object.assign(beginReception(consultant, startTime), { visitId: visit.id })
  reception.endTime = reception.startTime + own!.duration
  changeEnd(reception, reception.startTime + 60000)
  expect(lengthOf(visit)).toBe(others.reduce((sum, { duration }) => sum + duration, 60000))
})

it('does not wait for a recording when the consultant wears no badge', () => {
  const consultant = { userId: '107', estateId: '502' }
  endReception(beginReception(consultant))
  expect(waitingOf(consultant, 'manager')).toEqual([])
})
