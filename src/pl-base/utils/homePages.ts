import { back, pageStack, redirect, relaunch } from '@/kit/pages'
import { getMenuByPagepath, markActiveMenu } from '../session/menus'
import { state } from '../state'
import { logFailure } from './log'
import { getAllMenu } from './storage'

let lastJumpId = 0

/** The tab bar marks the new page at once, while its code may still be fetched. If the user gives the page up, the mark goes back. */
async function relaunchAt(address: string, menuId: string): Promise<void> {
  const jumpId = ++lastJumpId
  state.barActiveId = menuId
  await relaunch(address).catch(error => logFailure('relaunchAt', error))
  if (jumpId === lastJumpId)
    markActiveMenu()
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

/** Goes back to the page with this path if it lies beneath, else opens it in place of the present page. So no page is open twice. */
export async function returnTo(path: string): Promise<void> {
  const above = pageStack().reverse().findIndex(page => page.path === path)
  await (above > 0 ? back(above) : redirect(path))
}
