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

/** The applications that the user has put on the tab bar. Empty if the user has never arranged the bar. Without an answer, the bar stays as it is. */
export async function getSelfMenu(): Promise<{ code: string }[]> {
  const reply = await appUserNavCfg()
  return succeeded(reply) ? reply.data?.appSortCfgs ?? [] : getBarMenus()
}

const menuOf = ({ code }: { code: string }) => menuTable.find(menu => menu.code === String(code))

/** Creates the user's menus from the applications of a project, stores them, and returns those on the tab bar. `arranged`: the result of `getSelfMenu`. */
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

/** The stored menus of the tab bar, in the order of all menus, with "more" at the end. */
export function getBarMenus(): Menu[] {
  const onBar = [...getSelfMenuIds(), moreMenu.id]
  return getAllMenu().filter(({ id }) => onBar.includes(id))
}

/** The menus behind "more", in the order that the user has chosen. */
export function getOtherMenus(): Menu[] {
  const order = getOtherMenuIds()
  const onBar = [...state.menus, moreMenu].map(({ id }) => id)
  return getAllMenu()
    .filter(({ id }) => !onBar.includes(id))
    .sort((a, b) => order.indexOf(a.id) - order.indexOf(b.id))
}

/** Puts the menus `bar` on the tab bar, and the menus `others` behind "more". */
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

/** The path of the preferred menu if the user has it, else that of the first menu on the tab bar. Also marks this menu as active. */
export function resolveHomePath(preferred?: string): string {
  const home = getAllMenu().find(({ id }) => id === preferred) ?? state.menus[0]
  state.barActiveId = home?.id ?? ''
  return home?.pagePath ?? ''
}

/** Marks the menu of the page on top as active. If the page has no menu, the last mark stays. */
export const markActiveMenu = () => void (state.barActiveId = getMenuByPagepath(pageStack().at(-1)?.path)?.id ?? state.barActiveId)

export const showTabBarRedDot = (id: string) => void (state.menuDot[id] = true)
export const hideTabBarRedDot = (id: string) => void (state.menuDot[id] = false)
export const hideTabBarAllRedDot = () => void (state.menuDot = {})
export const setAppBadgeNumber = (count: number) => void setIconBadge(count)
