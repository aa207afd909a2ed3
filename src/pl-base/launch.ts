import { launchText, onAppHide, onAppShow, onPushOpened } from '@/kit/app'
import { lockPortrait } from '@/kit/device'
import { onNetwork } from '@/kit/network'
import { afterJump, beforeJump, pageStack } from '@/kit/pages'
import { askedBeneath } from '@/kit/pages/address'
import { splitAddress } from '@/kit/query'
import { onOtherWindow, set } from '@/kit/storage'
import { opensToAll } from '@/openPages'
import { appConfig } from './config'
import { untilAnswered } from './session/entry'
import { LOGIN_PAGE } from './session/leave'
import { connectChat, leadHome, Outcome, upUserInfo } from './session/login'
import { barMenus, markActive, setAppBadgeNumber, setMenu } from './session/menus'
import { isInside, parkNotice } from './session/waiting'
import { agree, recallChange } from './session/workspace'
import { state } from './state'
import { startTracking } from './track'
import { setLocationBackPage } from './utils/backPage'
import { logFailure } from './utils/log'
import { getEstateInfoSync, getToken, storageKey, workplace } from './utils/storage'
import { checkAppUpdate, PROMPT_PAGE } from './utils/updateAppUtils'

/** The facade is for others: it comes once the login form rests. */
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
  onNetwork(({ connected }) => void (connected && agree()))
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
    // Signed out there.
    else if (key === storageKey.token && !getToken() && !document.hidden)
      comeBack()
  })
}

/** Whose pages stand here, and of which project. */
let shownFor = ''
/** Windows share one login: another one has signed somebody else in, or entered another project. */
let isElsewhere = false

/** What these pages sent would be somebody else's now, or land in the other project: home, as whoever is in. */
function followOtherWindow(): void {
  isElsewhere = Boolean(getToken()) && getEstateInfoSync().id !== undefined && workplace() !== shownFor
  if (isElsewhere && !document.hidden)
    comeBack()
}

let goingHome: Promise<unknown> | undefined
/** The pages are covered until then: nothing more can be sent from them. */
const goHome = () => goingHome ??= untilAnswered(leadHome).finally(() => goingHome = undefined)

/** The link that the app was started with, while nobody could ask the server which page it means. */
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
 * Reads what the app was started with, then says where it opens: at the address
 * asked for, if that is open to all or someone is signed in. Else it waits.
 */
export async function firstPage(asked = LOGIN_PAGE): Promise<string> {
  // It asks above a page, and will ask again there.
  if (splitAddress(asked).path === PROMPT_PAGE)
    return firstPage()
  readLaunchText(false)
  // Whoever is signed in is led on from the login page, and asked at home.
  if (asked !== LOGIN_PAGE || !getToken())
    checkAppUpdate(false)
  const { path, query } = splitAddress(asked)
  // Whoever loads it anew above their own pages goes back to them.
  const leadsBack = getToken() && askedBeneath().length
  if (opensToAll(path, query) && !leadsBack)
    return asked
  // An address that is typed while the pages are covered opens once the cover has gone.
  await goingHome
  if (!getToken()) {
    parkNotice({ url: path, p: query })
    return LOGIN_PAGE
  }
  setMenu(barMenus())
  const known = await untilAnswered(upUserInfo, pageStack().length ? '' : 'asking')
  // Whoever has no project here any more is led on to one that has them.
  if (!getToken() || known?.customData.returnEnum === Outcome.noProject)
    return LOGIN_PAGE
  if (!state.loginedStatus)
    connectChat()
  return asked
}

async function comeBack(): Promise<void> {
  const top = pageStack().at(-1)
  // The first show comes before the first page, which sees to all this.
  if (!top)
    return
  state.appShow = true
  await readLaunchText(true)
  // What is open to all shows no data of the user's; nor does whoever reads it need a login.
  const isFree = top.path === PROMPT_PAGE || opensToAll(top.path, top.query)
  // Nor does the login form wait for whoever has signed in elsewhere.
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
