import { launchText, onAppHide, onAppShow, onPushOpened } from '@/kit/app'
import { lockPortrait } from '@/kit/device'
import { onNetwork } from '@/kit/network'
import { afterJump, beforeJump, pageStack } from '@/kit/pages'
import { askedBeneath } from '@/kit/pages/address'
import { splitAddress } from '@/kit/query'
import { onOtherWindow, set } from '@/kit/storage'
import { opensToAll } from '@/publicPages'
import { appConfig } from './config'
import { untilAnswered } from './session/entry'
import { LOGIN_PAGE } from './session/leave'
import { connectChat, leadHome, Outcome, upUserInfo } from './session/login'
import { barMenus, markActive, setAppBadgeNumber, setMenu } from './session/menus'
import { isInside, parkNotice } from './session/waiting'
import { recallChange, whenInSync } from './session/workspace'
import { state } from './state'
import { startTracking } from './track'
import { setLocationBackPage } from './utils/backPage'
import { logFailure } from './utils/log'
import { getEstateInfoSync, getToken, storageKey, workplace } from './utils/storage'
import { checkAppUpdate, PROMPT_PAGE } from './utils/updateAppUtils'

/** Loads the global `ftr`. Only code outside the app needs it, so it must not delay the login form. */
function hangFacade(): void {
  const hang = () => import('./facade').then(({ loadPL }) => loadPL()).catch(error => logFailure('facade', error))
  if (getToken())
    return void hang()
  const stop = afterJump(() => {
    stop()
    setTimeout(hang, 1000)
  })
}

export function launch(): void {
  recallChange()
  hangFacade()
  if (appConfig.env === 'prod')
    console.log = console.warn = console.error = console.debug = () => {}
  watchPages()
  onPushOpened((payload, id) => withNotices(({ followPush }) => followPush(payload, id)))
  lockPortrait()
  onAppHide(leave)
  onAppShow(comeBack)
  onNetwork(({ connected }) => void (connected && whenInSync()))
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
    markActive()
    shownFor = workplace()
    isElsewhere = false
    if (isInside())
      openWhatWaits()
  })
  onOtherWindow((key) => {
    if (key === storageKey.estateInfo)
      followOtherWindow()
    // The user has signed out in the other window.
    else if (key === storageKey.token && !getToken() && !document.hidden)
      comeBack()
  })
}

/** Whose pages stand here, and of which project. */
let shownFor = ''
/** Windows share one login: another one has signed somebody else in, or entered another project. */
let isElsewhere = false

/** What the pages in this window send would now go to the other user or project. So this window opens the home page of the user who is signed in now. */
function followOtherWindow(): void {
  isElsewhere = Boolean(getToken()) && getEstateInfoSync().id !== undefined && workplace() !== shownFor
  if (isElsewhere && !document.hidden)
    comeBack()
}

let goingHome: Promise<unknown> | undefined
/** The pages are covered until then: nothing more can be sent from them. */
const goHome = () => goingHome ??= untilAnswered(leadHome).finally(() => goingHome = undefined)

/** The link that started the app before the user had signed in. Only after the login can the server say which page it means. */
let waitingLink = ''

async function openWhatWaits(): Promise<void> {
  const link = waitingLink
  waitingLink = ''
  if (link)
    await followText(link, false)
  if (state.pendingNotice)
    await withNotices(({ replayPendingNotice }) => replayPendingNotice())
}

async function followText(text: string, running: boolean): Promise<void> {
  await import('./launchText').then(({ followLaunchText }) => followLaunchText(text, running)).catch(error => logFailure('launch text', error))
}

async function withNotices(work: (notices: typeof import('./session/notice')) => Promise<void>): Promise<void> {
  await import('./session/notice').then(work).catch(error => logFailure('notice', error))
}

async function readLaunchText(running: boolean): Promise<void> {
  const text = launchText()
  if (!running && !getToken() && text.includes('://'))
    waitingLink = text
  else if (text)
    await followText(text, running)
}

/**
 * Gives the page at which the app opens: the one asked for, if it needs no login or the user is signed in.
 * Else it is the login page, and the other one opens after the login. Also reads the text that started the app.
 */
export async function firstPage(asked = LOGIN_PAGE): Promise<string> {
  // The update prompt lies above another page, and will open there again.
  if (splitAddress(asked).path === PROMPT_PAGE)
    return firstPage()
  readLaunchText(false)
  // Asks the user to update the app if there is a newer version. A signed-in user who starts on the login page is led on to the home page, and is asked there.
  if (asked !== LOGIN_PAGE || !getToken())
    checkAppUpdate(false)
  const { path, query } = splitAddress(asked)
  // After a reload, a page that needs no login may lie above the user's own pages. The user can go back to these, so the login is checked all the same.
  const leadsBack = getToken() && askedBeneath().length
  if (opensToAll(path, query) && !leadsBack)
    return asked
  // The user may type an address while this window changes to another user or project. It opens after that.
  await goingHome
  if (!getToken()) {
    parkNotice({ url: path, p: query })
    return LOGIN_PAGE
  }
  setMenu(barMenus())
  const known = await untilAnswered(upUserInfo, pageStack().length ? '' : 'asking')
  // A user who can no longer work in the project goes to the login page, which leads on to another project.
  if (!getToken() || known?.customData.returnEnum === Outcome.noProject)
    return LOGIN_PAGE
  if (!state.loginedStatus)
    connectChat()
  return asked
}

async function comeBack(): Promise<void> {
  const top = pageStack().at(-1)
  // At the start no page is open yet, and `firstPage` does all this.
  if (!top)
    return
  state.appShow = true
  await readLaunchText(true)
  // A page that needs no login shows none of the user's data, so the login is not checked again there.
  const isFree = top.path === PROMPT_PAGE || opensToAll(top.path, top.query)
  // After a login in another window, this one also leaves the login form.
  if (isElsewhere && (!isFree || !isInside()))
    await goHome()
  else if (!isFree)
    await upUserInfo()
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
