import { expect, it } from 'vitest'
import { customerAudios, fetchBIdToTavoIdApi } from '@/api/link'
import { asUser } from '../core/asUser'
import { customers } from '../customers/customers'
import { recordingIdsBy } from '../customers/customerVisits'

it('opens customers and recordings from links of another system only for users with access', async () => {
  const ownCustomers = customers.filter(({ thirdId, consultantId, estateId }) => thirdId && consultantId === '101' && estateId === '501')
  const customer = ownCustomers.find(customer => recordingIdsBy(customer).length)!
  const link = { bId: customer.thirdId!, trace: 'third' }
  const chen = await asUser('13600002085')
  expect(await chen(fetchBIdToTavoIdApi, link)).toMatchObject({ code: '0', data: customer.id })
  expect((await chen(customerAudios, { thirdCustomerId: customer.thirdId!, trace: 'third' })).data.audioIds).not.toEqual([])
  const elsewhere = customers.find(({ thirdId, consultantId, estateId }) => thirdId && consultantId === '101' && estateId === '504')!
  expect(await chen(fetchBIdToTavoIdApi, { ...link, bId: elsewhere.thirdId! })).toMatchObject({ code: '0', data: elsewhere.id })
  const outsider = await asUser('13600002112', '504')
  expect(await outsider(fetchBIdToTavoIdApi, link)).toMatchObject({ code: '1', data: null })
})
