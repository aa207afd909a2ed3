import { expect, it } from 'vitest'
import { addVisit } from '../visits/visits'
import { begin, changeEnd } from './receptions'

it('takes as long for a visit as for its reception, also when the order was written later than the corrected end', () => {
  const [consultant, startTime] = [{ userId: '101', estateId: '501' }, Date.now() - 3600000]
  const visit = addVisit({ ...consultant, customerId: '', assistantIds: [], order: 1, startTime: startTime + 600000 })
  const reception = Object.assign(begin(consultant, startTime), { visitId: visit.id })
  changeEnd(reception, reception.startTime + 300000)
  expect(visit.endTime - visit.startTime).toBe(300000)
})
