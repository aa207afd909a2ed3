import type { Customer } from '../../customers/customers'
import { cardSwitch, intentMarkIntent } from '@/api/board'
import { fetchCustomerIntentFbApi } from '@/api/visit'
import { changes, manager, visit } from '../../core/writes'
import { customers } from '../../customers/customers'

const [likely, own] = ['102', visit.userId].map(id => customers.find(({ estateId, consultantId, aiIntent }) => estateId === visit.estateId && consultantId === id && aiIntent === 'A')!) as [Customer, Customer]

export default [
  changes(intentMarkIntent, { customerId: likely.id, reason: '明确不买' }, { by: manager }),
  changes(fetchCustomerIntentFbApi, { customerId: own.id, reason: '无预算' }),
  changes(cardSwitch, { cardId: 'leftCards-1', hasShow: false }, { by: manager }),
]
