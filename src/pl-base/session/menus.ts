import type { Menu } from './menuTable'
import type { AppEntry } from '@/api/saas'
import { succeeded } from '@/api/endpoint'
import { appUserNavCfg } from '@/api/saas'
import { setIconBadge } from '@/kit/device'
import { pageStack } from '@/kit/pages'
import { state } from '../state'
import { getAllMenu, getOtherMenuIds, getSelfMenuIds, setAllMenu, setOtherMenuIds, setSelfMenuIds } from '../utils/storage'
import { menuTable, moreMenu } from './menuTable'

export const MESSAGE_PAGE = '/pages/message/index'
const MAX_BAR_MENUS = 4

/** The applications that the user put on the bar; none when they never arranged it. No answer changes nothing. */
export async function getSelfMenu(): Promise<{ code: string }[]> {
  const reply = await appUserNavCfg()
  return succeeded(reply) ? reply.data?.appSortCfgs ?? [] : getBarMenus()
}

const menuOf = ({ code }: { code: string }) => menuTable.find(menu => menu.code === String(code))

/** Turns the applications of a project into the user's menus, stores them and gives those of the bar. `arranged`: what `getSelfMenu` gives. */
export function handlerMenuAuth(apps: AppEntry[], arranged: { code: string }[]): Menu[] {
  const offered = apps.flatMap(app => menuOf(app) ?? [])
  const idsOf = (chosen: { code: string }[]) => chosen.flatMap(entry => offered.find(menu => menu === menuOf(entry))?.id ?? [])
  const saved = idsOf(arranged)
  const selfIds = saved.length ? saved : idsOf(apps.slice(0, MAX_BAR_MENUS))

  setAllMenu([...offered, moreMenu])
  setSelfMenuIds(selfIds)
  setOtherMenuIds(offered.filter(({ id }) => !selfIds.includes(id)).map(({ id }) => id))
  return getBarMenus()
}

/** As stored: in the order of all menus, "more" last. */
export function getBarMenus(): Menu[] {
  const onBar = [...getSelfMenuIds(), moreMenu.id]
  return getAllMenu().filter(({ id }) => onBar.includes(id))
}

/** Those behind "more", in the order that the user gave them. */
export function getOtherMenus(): Menu[] {
  const order = getOtherMenuIds()
  const onBar = [...state.menus, moreMenu].map(({ id }) => id)
  return getAllMenu()
    .filter(({ id }) => !onBar.includes(id))
    .sort((a, b) => order.indexOf(a.id) - order.indexOf(b.id))
}

/** Puts these menus on the bar, and those behind "more". */
export function arrangeMenus(bar: Menu[], others: Menu[]): void {
  setSelfMenuIds(bar.map(({ id }) => id))
  setOtherMenuIds(others.map(({ id }) => id))
  setMenu([...bar, moreMenu])
}

export const setMenu = (menus: Menu[] = []) => void (state.menus = menus)
export const getMenu = () => state.menus
export const getAllAuthMenu = getAllMenu
export const getMenuByPagepath = (path = '') => getAllMenu().find(({ pagePath }) => pagePath === path)
export const getMenuIndexByPagepath = (path = '') => state.menus.findIndex(({ pagePath }) => pagePath === path)
/** The sister app has no tab here, so this matches no page. */
export const getCVNTab = () => ({ pagePath: null })

/** The first menu of the bar, or the preferred one wherever it is; marks it as the active one. */
export function resolveHomePath(preferred?: string): string {
  const home = getAllMenu().find(({ id }) => id === preferred) ?? state.menus[0]
  state.barActiveId = home?.id ?? ''
  return home?.pagePath ?? ''
}

/** Marks the page on top in the tab bar, if it is there. Otherwise the last mark stays. */
export const markActiveMenu = () => void (state.barActiveId = getMenuByPagepath(pageStack().at(-1)?.path)?.id ?? state.barActiveId)

export const showTabBarRedDot = (id: string) => void (state.menuDot[id] = true)
export const hideTabBarRedDot = (id: string) => void (state.menuDot[id] = false)
export const hideTabBarAllRedDot = () => void (state.menuDot = {})
export const setAppBadgeNumber = (count: number) => void setIconBadge(count)
