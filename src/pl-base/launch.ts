import { launchText, onAppHide, onAppShow, onPushOpened } from '@/kit/app'
import { lockPortrait } from '@/kit/device'
import { afterJump, beforeJump, pageStack } from '@/kit/pages'
import { splitAddress } from '@/kit/query'
import { set } from '@/kit/storage'
import { openPages } from '@/pageTable'
import { appConfig } from './config'
import { loadPL } from './facade'
import { LOGIN_PAGE, PASSWORD_PAGE } from './session/leave'
import { connectChat, upUserInfo } from './session/login'
import { barMenus, setAppBadgeNumber, setMenu } from './session/menus'
import { parkNotice, readNotice } from './session/notice'
import { state } from './state'
import { startTracking } from './track'
import { setLocationBackPage } from './utils/backPage'
import { logFailure } from './utils/log'
import { getToken } from './utils/storage'
import { checkAppUpdate, PROMPT_PAGE } from './utils/updateAppUtils'

/** Pages on which nobody's data need refreshing when the app comes back. */
const QUIET_PAGES = [LOGIN_PAGE, PASSWORD_PAGE, '/pl-base/pages/login/revampAcc', '/pl-base/pages/upgrade/index']

export function launch(): void {
  loadPL()
  if (appConfig.env === 'prod')
    console.log = console.warn = console.error = console.debug = () => {}
  watchPages()
  onPushOpened(payload => void (state.pendingNotice = readNotice(payload)))
  lockPortrait()
  onAppHide(leave)
  startTracking()
}

function watchPages(): void {
  beforeJump(({ address, path, query }) => {
    if (address && path)
      setLocationBackPage({ path, query, fullPath: address })
  })
  afterJump(() => {
    const { path } = pageStack().at(-1)!
    set('curPage', path.slice(1))
    state.barActiveId = state.menus.find(({ pagePath }) => pagePath === path)?.id ?? state.barActiveId
  })
}

async function readLaunchText(running: boolean): Promise<void> {
  const text = launchText()
  if (text)
    await import('./launchText').then(({ followLaunchText }) => followLaunchText(text, running)).catch(error => logFailure('launch text', error))
}

/**
 * Reads what the app was started with, then says where it opens: at the address
 * asked for, if that is open to all or someone is signed in. Else it waits.
 */
export async function firstPage(asked = LOGIN_PAGE): Promise<string> {
  // It asks above a page, and will ask again there.
  if (splitAddress(asked).path === PROMPT_PAGE)
    return firstPage()
  await readLaunchText(false)
  onAppShow(comeBack)
  // Whoever is signed in is led on from the login page, and asked at home.
  if (asked !== LOGIN_PAGE || !getToken())
    checkAppUpdate(false)
  const { path, query } = splitAddress(asked)
  if (openPages.has(path))
    return asked
  if (!getToken()) {
    parkNotice({ url: path, p: query })
    return LOGIN_PAGE
  }
  setMenu(barMenus())
  await upUserInfo(false)
  connectChat()
  return getToken() ? asked : LOGIN_PAGE
}

async function comeBack(): Promise<void> {
  state.appShow = true
  await readLaunchText(true)
  const top = pageStack().at(-1)
  if (top && !QUIET_PAGES.includes(top.path))
    await upUserInfo(false)
  checkAppUpdate(false)
}

async function leave(): Promise<void> {
  state.appShow = false
  if (!state.loginedStatus)
    return
  try {
    setAppBadgeNumber(await (await import('./chat')).getTotalUnreadMessageCount())
  }
  catch (error) {
    logFailure('unread count', error)
  }
}
