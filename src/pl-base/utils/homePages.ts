import { back, pathsBeneath, redirect, relaunch } from '@/kit/pages'
import { getMenuByPagepath, markActiveMenu } from '../menus'
import { state } from '../state'
import { logFailure } from './log'
import { getAllMenu } from './storage'

let lastJumpId = 0

/** The tab bar marks the new page at once, while its code may still be fetched. If the user cancels, the old mark returns. */
async function relaunchAt(address: string, menuId: string): Promise<void> {
  const jumpId = ++lastJumpId
  state.barActiveId = menuId
  await relaunch(address).catch(error => logFailure('relaunchAt', error))
  if (jumpId === lastJumpId)
    markActiveMenu()
}

/** Closes all pages and opens this one. If the page has a menu, that menu becomes active. */
export async function redirectTab(url: string): Promise<void> {
  if (url)
    await relaunchAt(url, getMenuByPagepath(url.split('?')[0])?.id ?? '')
}

export async function redirectToHome(): Promise<void> {
  const home = [...state.menus, ...getAllMenu()].find(({ contentType, pagePath }) => contentType === 'page' && pagePath)
  if (home)
    await relaunchAt(home.pagePath, home.id)
}

/** Goes back to the page with this path if it is open below. Otherwise the page replaces the current one. So no page is open twice. */
export async function returnTo(path: string): Promise<void> {
  const above = pathsBeneath().indexOf(path) + 1
  await (above ? back(above) : redirect(path))
}
