import { onAppHide, onAppShow, onPushOpened, takeLaunchText } from '@/kit/app'
import { lockPortrait } from '@/kit/device'
import { onNetworkChange } from '@/kit/network'
import { afterJump, beforeJump, pageStack } from '@/kit/pages'
import { getAddressesBeneath } from '@/kit/pages/address'
import { splitAddress } from '@/kit/query'
import { onOtherWindowChange, set, windowTexts } from '@/kit/storage'
import { isPublicPage } from '@/publicPages'
import { appConfig } from './config'
import { hasEnteredApp, restorePendingNotice, setPendingNotice } from './links/noticeTarget'
import { getBarMenus, getMenuByPagepath, markActiveMenu, setAppBadgeNumber, setMenu } from './menus'
import { LOGIN_PAGE } from './session/leave'
import { connectChat, openUserHome, Outcome, upUserInfo } from './session/login'
import { untilAnswered } from './session/startScreen'
import { recoverInterruptedChange, whenInSync } from './session/workspace'
import { state } from './state'
import { startTracking } from './track'
import { setLocationBackPage } from './utils/backPage'
import { logFailure } from './utils/log'
import { getAccountSync, getEstateInfoSync, getToken, getWorkplaceKey, storageKey } from './utils/storage'
import { checkAppUpdate, PROMPT_PAGE } from './utils/updateAppUtils'

/** Loads the global `ftr`. Only code outside the app needs it, so it must not delay the login form. */
function loadFacade(): void {
  const load = () => import('./facade').then(({ loadPL }) => loadPL()).catch(error => logFailure('facade', error))
  if (getToken())
    return void load()
  const stop = afterJump(() => {
    stop()
    setTimeout(load, 1000)
  })
}

export function launch(): void {
  recoverInterruptedChange()
  restorePendingNotice()
  loadFacade()
  if (appConfig.env === 'prod')
    console.log = console.warn = console.error = console.debug = () => {}
  watchPages()
  onPushOpened((payload, id) => withNotices(({ followPush }) => followPush(payload, id)))
  lockPortrait()
  onAppHide(handleAppHide)
  onAppShow(handleAppShow)
  onNetworkChange(({ connected }) => void (connected && whenInSync()))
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
    markActiveMenu()
    shownWorkplace = getWorkplaceKey()
    arePagesOutdated = false
    if (hasEnteredApp())
      openPendingTargets()
  })
  onOtherWindowChange((key) => {
    if (key === storageKey.estateInfo)
      followOtherWindow()
    // The user has signed out in the other window.
    else if (key === storageKey.token && !getToken() && !document.hidden)
      handleAppShow()
  })
}

/** The user and the project to which the open pages belong. */
let shownWorkplace = ''
/** All windows share one login. This is true if another window has signed in another user or entered another project. */
let arePagesOutdated = false

/** The requests of the pages in this window would now be sent for the other user or project. So this window opens the home page of the user who is signed in now. */
function followOtherWindow(): void {
  arePagesOutdated = Boolean(getToken()) && getEstateInfoSync().id !== undefined && getWorkplaceKey() !== shownWorkplace
  if (arePagesOutdated && !document.hidden)
    handleAppShow()
}

let goingHome: Promise<unknown> | undefined
/** The start screen covers the pages until the home page opens, so that the user can send nothing from them. */
const goHome = () => goingHome ??= untilAnswered(openUserHome).finally(() => goingHome = undefined)

async function openPendingTargets(): Promise<void> {
  const link = windowTexts.pendingLink
  delete windowTexts.pendingLink
  if (link)
    await followText(link, false)
  if (state.pendingNotice)
    await withNotices(({ replayPendingNotice }) => replayPendingNotice())
}

async function followText(text: string, running: boolean): Promise<void> {
  await import('./launchText').then(({ followLaunchText }) => followLaunchText(text, running)).catch(error => logFailure('launch text', error))
}

async function withNotices(work: (notices: typeof import('./links/notice')) => Promise<void>): Promise<void> {
  await import('./links/notice').then(work).catch(error => logFailure('notice', error))
}

async function handleLaunchText(running: boolean): Promise<void> {
  const text = takeLaunchText()
  // The page for a link can be found only after the login, because the server must be asked.
  if (!running && !getToken() && text.includes('://'))
    windowTexts.pendingLink = text
  else if (text)
    await followText(text, running)
}

/**
 * Returns the first page of the app: the requested one, if it needs no login or the user is signed in. Otherwise it is
 * the login page, and the requested one opens after the login. Also handles the text that started the app.
 */
export async function resolveFirstPage(requestedPage = LOGIN_PAGE): Promise<string> {
  // The update prompt is shown above another page, and opens there again by itself.
  if (splitAddress(requestedPage).path === PROMPT_PAGE)
    return resolveFirstPage()
  handleLaunchText(false)
  // Asks the user to update the app if there is a newer version. A signed-in user who starts on the login page is asked later, on the home page.
  if (requestedPage !== LOGIN_PAGE || !getToken())
    checkAppUpdate(false)
  const { path, query } = splitAddress(requestedPage)
  // After a reload, a page that needs no login may be above pages that need one. The user can go back to these, so the login is checked all the same.
  const leadsBack = getToken() && getAddressesBeneath().length
  if (isPublicPage(path, query) && !leadsBack)
    return requestedPage
  // The user may type an address while this window changes to another user or project. The page opens after that change.
  await goingHome
  if (!getToken()) {
    setPendingNotice({ url: path, p: query })
    return LOGIN_PAGE
  }
  setMenu(getBarMenus())
  const { tenantId, id: estateId } = getEstateInfoSync()
  const target = isPublicPage(path, query) || getMenuByPagepath(path)
    ? null
    : { url: path, tenantId, estateId, p: query, checkLocalPhone: getAccountSync() }
  const result = await untilAnswered(upUserInfo, pageStack().length ? '' : 'asking')
  // If the login has expired, the page opens after the next login of the same user, unless a notice leads elsewhere.
  if (!getToken())
    setPendingNotice(state.pendingNotice ?? target)
  // If the user can no longer work in the project, the login page opens, and then enters another project.
  if (!getToken() || result?.customData.returnEnum === Outcome.noProject)
    return LOGIN_PAGE
  if (!state.loginedStatus)
    connectChat()
  return requestedPage
}

async function handleAppShow(): Promise<void> {
  const top = pageStack().at(-1)
  // At the start no page is open yet, and `resolveFirstPage` does all this.
  if (!top)
    return
  state.appShow = true
  await handleLaunchText(true)
  // A page that needs no login shows none of the user's data, so the login is not checked again there.
  const isPublic = top.path === PROMPT_PAGE || isPublicPage(top.path, top.query)
  // After a login in another window, this window also leaves the login form.
  if (arePagesOutdated && (!isPublic || !hasEnteredApp()))
    await goHome()
  else if (!isPublic)
    await upUserInfo()
  checkAppUpdate(false)
}

async function handleAppHide(): Promise<void> {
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
