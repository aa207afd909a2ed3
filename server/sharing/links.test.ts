import { expect, it } from 'vitest'
import { customerAudios, fetchBIdToTavoIdApi } from '@/api/link'
import { asUser } from '../core/asUser'
import { customers } from '../customers/customers'
import { visitsBy } from '../customers/customerVisits'

it('tells who another system means, and their recordings, only to whoever may see them', async () => {
  const customer = customers.find(customer => customer.thirdId && customer.consultantId === '101' && customer.estateId === '501' && visitsBy(customer).some(({ recordingIds }) => recordingIds.length))!
  const link = { bId: customer.thirdId!, trace: 'third' }
  const chen = await asUser('13600002085')
  expect(await chen(fetchBIdToTavoIdApi, link)).toMatchObject({ code: '0', data: customer.id })
  expect((await chen(customerAudios, { thirdCustomerId: customer.thirdId!, trace: 'third' })).data.audioIds).not.toEqual([])
  const outsider = await asUser('13600002112', '504')
  expect(await outsider(fetchBIdToTavoIdApi, link)).toMatchObject({ code: '1', data: null })
})
