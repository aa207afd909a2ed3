import { intentMarkIntent } from '@/api/board'
import { customers } from '../world/customers'
import { changes, manager, visit } from '../writes'

const likely = customers.find(({ estateId, aiIntent }) => estateId === visit.estateId && aiIntent === 'A')!

export default [
  changes(intentMarkIntent, { customerId: likely.id, reason: '明确不买' }, { by: manager }),
]
