import { expect, it } from 'vitest'
import { setSender } from '@/api/endpoint'
import { tableOfCustomer } from './tableClient'

it('sends every request for the visit on the screen, not for the customer\'s newest visit', async () => {
  const inputs: unknown[] = []
  setSender(async ({ input }) => {
    inputs.push(input)
    return { code: '0', data: null }
  })
  const { visitInfo, loadTable, submit, loadKnown, save, recall } = tableOfCustomer({ customerId: '11009', eventRecordId: 'e1' })
  await Promise.all([visitInfo(), loadTable(), submit([]), loadKnown(), save({ fieldId: 'tag_rooms' }), recall('tag_rooms')])
  expect(inputs).toEqual(Array.from({ length: 6 }).fill(expect.objectContaining({ customerId: '11009', eventRecordId: 'e1' })))
})
