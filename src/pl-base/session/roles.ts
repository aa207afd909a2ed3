import { getRoleInfoSync } from '../utils/storage'
import { hasBadgeRight } from './badgeRights'

const managers = ['supperAdmin', 'weakAdmin', 'market', 'plan', 'salerAdmin', 'adminOther']

export function verifyRoleByCode(codes: string[] = []): boolean {
  const { tenantRole, estateRole } = getRoleInfoSync()
  return [tenantRole, estateRole].some(role => role?.roleCode && codes.includes(role.roleCode))
}

export const hasConsultant = () => verifyRoleByCode(['consultant'])
export const hasManageRole = () => verifyRoleByCode(managers)
/** Project managers count too. */
export const hasAllManageRole = () => verifyRoleByCode([...managers, 'projectMgr'])

/** Whether the language model also gives the passage that its statement is based on. */
export const hasQuotingModel = () => hasBadgeRight('@av:nlp:rcrai') && hasBadgeRight('av:dizev:1')
/** Whether a language model reads the customers' words. */
export const hasModel = () => hasBadgeRight('@av:nlp:zhipu') || hasQuotingModel()
