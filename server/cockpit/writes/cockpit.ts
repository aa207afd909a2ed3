import { cardSwitch, intentMarkIntent } from '@/api/cockpit'
import { fetchCustomerIntentFbApi } from '@/api/visit'
import { changes, manager, visit } from '../../core/writes'
import { customers } from '../../customers/customers'

function highIntentOf(userId: string): string {
  const ownCustomers = customers.filter(({ estateId, consultantId }) => estateId === visit.estateId && consultantId === userId)
  return ownCustomers.find(({ aiIntent }) => aiIntent === 'A')!.id
}

export default [
  changes(intentMarkIntent, { customerId: highIntentOf('102'), reason: '明确不买' }, { by: manager }),
  changes(fetchCustomerIntentFbApi, { customerId: highIntentOf(visit.userId), reason: '无预算' }),
  changes(cardSwitch, { cardId: 'leftCards-1', hasShow: false }, { by: manager }),
]
