import { back, pageStack, redirect, relaunch } from '@/kit/pages'
import { getMenuByPagepath, markActive } from '../session/menus'
import { state } from '../state'
import { logFailure } from './log'
import { getAllMenu } from './storage'

let newest = 0

/** The bar shows the new page's menu at once: its code may still have to come, or be given up. */
async function relaunchAt(address: string, menuId: string): Promise<void> {
  const own = ++newest
  state.barActiveId = menuId
  await relaunch(address).catch(error => logFailure('relaunchAt', error))
  if (own === newest)
    markActive()
}

/** Closes every page and opens this one; its menu, if it has one, becomes the active one. */
export async function redirectTab(url: string): Promise<void> {
  if (url)
    await relaunchAt(url, getMenuByPagepath(url.split('?')[0])?.id ?? '')
}

export async function redirectToHome(): Promise<void> {
  const home = [...state.menus, ...getAllMenu()].find(({ contentType, pagePath }) => contentType === 'page' && pagePath)
  if (home)
    await relaunchAt(home.pagePath, home.id)
}

/** Back to a page that lies below, else that page in place of this one: so none is open twice. */
export async function returnTo(path: string): Promise<void> {
  const above = pageStack().reverse().findIndex(page => page.path === path)
  await (above > 0 ? back(above) : redirect(path))
}
