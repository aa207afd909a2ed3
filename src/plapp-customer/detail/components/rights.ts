import { hasCardRight } from '@/pl-base/session/cardRights'
import { verifyRoleByCode } from '@/pl-base/session/rights'

const managers = ['supperAdmin', 'weakAdmin', 'market', 'plan', 'salerAdmin', 'adminOther']

export const hasManageRole = () => verifyRoleByCode(managers)
/** Project managers count too. */
export const hasAllManageRole = () => verifyRoleByCode([...managers, 'projectMgr'])

/** Whether a language model reads the customers' words. */
export const hasModel = () => hasCardRight('@av:nlp:zhipu') || (hasCardRight('@av:nlp:rcrai') && hasCardRight('av:dizev:1'))
