import type { NavPlace } from './navMenus'
import { ref } from 'vue'
import { get, set } from '@/kit/storage'
import { hasBadgeRight } from '@/pl-base/session/badgeRights'
import { hasAllManageRole, hasConsultant, hasModel } from '@/pl-base/session/roles'
import { getWorkplaceKey } from '@/pl-base/utils/storage'
import { navEntries } from './navEntries'
import { arrangeNav } from './navMenus'

/** Each user has an arrangement of the bar for each project. It is kept after a sign-out. */
const storageKey = () => `${getWorkplaceKey()}_AI_CUSTOMER_DETAIL_MENUS5`

/** The user's rights are applied only when the page opens. They don't change what the user arranges afterwards. */
export function useNavMenus(hasSop: boolean) {
  const stored = get<NavPlace[]>(storageKey())?.filter?.(({ type }) => navEntries[type])
  const places = ref(arrangeNav(stored, {
    hasModel: hasModel(),
    isConsultant: hasConsultant(),
    isManager: hasAllManageRole(),
    hasSop,
    hasSisterApp: hasBadgeRight('app:cus:pellow'),
  }))

  function arrange(bar: NavPlace[], rest: NavPlace[]) {
    places.value = [...bar.map(({ type }) => ({ type, hidden: false })), ...rest.map(({ type }) => ({ type, hidden: true }))]
    set(storageKey(), places.value)
  }

  return { places, arrange }
}
