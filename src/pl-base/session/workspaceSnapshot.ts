import type { Menu } from '../menus/menuTable'
import { get, set } from '@/kit/storage'
import { getBarMenus, setMenu } from '../menus'
import { storageKey } from '../utils/storage'
import { CARD_PERMISSION } from './badgeRights'

/** Everything stored about the tenant and the project that the user works in. */
const keys = [
  storageKey.userInfo,
  storageKey.estateInfo,
  storageKey.roleInfo,
  storageKey.allMenu,
  storageKey.menuIds,
  storageKey.otherMenuIds,
  CARD_PERMISSION,
]

export type WorkspaceSnapshot = [key: string, value: unknown][]

export const takeSnapshot = (): WorkspaceSnapshot => keys.map(key => [key, get<unknown>(key)])

export function restoreSnapshot(snapshot: WorkspaceSnapshot): void {
  snapshot.forEach(([key, value]) => set(key, value))
  if (get<Menu[]>(storageKey.allMenu))
    setMenu(getBarMenus())
}
