import type * as Chat from './chat'
import type { Player } from '@/kit/sound/player'
import { afterJump } from '@/kit/pages'
import { fromDate } from '@/utils/date'
import { durationFormData, msFormMin } from '@/utils/duration'
import { verifyPhone } from '@/utils/verify'
import { eventList } from './chat/events'
import { appConfig } from './config'
import { http } from './http'
import { backLocationPage } from './links/lastEntered'
import { actionToPage, readNotice } from './links/notice'
import { manifest } from './manifest'
import { getCVNTab, getMenu, getMenuByPagepath, getMenuIndexByPagepath, hideTabBarAllRedDot, hideTabBarRedDot, setAppBadgeNumber, setMenu, showTabBarRedDot } from './menus'
import { hasLoginRight } from './session/rights'
import { state } from './state'
import { getLocationBackPage, setLocationBackPage } from './utils/backPage'
import * as badgeStore from './utils/badgeStorage'
import * as chatStore from './utils/chatStorage'
import * as store from './utils/storage'
import * as sysAbility from './utils/sysAbility'
import * as tools from './utils/tools'
import { hideLoading, showLoading, showToast } from './utils/uiHelper'
import { checkAppUpdate } from './utils/updateAppUtils'

type Operation = (...input: any[]) => unknown

/** The chat client is large, so its code is loaded at the first call. */
function fromChat(name: keyof typeof Chat): Operation {
  return async (...input) => {
    const chat = await import('./chat')
    return (chat[name] as Operation)(...input)
  }
}
const im = new Proxy({ eventList } as typeof Chat, {
  get: (target, name: keyof typeof Chat) => target[name] ?? fromChat(name),
})

/** The waiting target, in the form in which a push contains it. */
function pendingPush() {
  const { url: path, ...target } = state.pendingNotice ?? {}
  return path === undefined ? {} : { code: 0, data: { notification: JSON.stringify({ path, ...target }) } }
}

const globalData = {
  getLocationBackPage,
  setLocationBackPage,
  getHasLaunchSwitchEstate: () => state.hasLaunchSwitchEstate,
  setHasLaunchSwitchEstate: (switched = true) => void (state.hasLaunchSwitchEstate = switched),
  getLoginedStatus: () => state.loginedStatus,
  getSyncDone: () => state.syncDone,
  showMenuDot: showTabBarRedDot,
  hideMenuDot: hideTabBarRedDot,
  getMenuDot: () => state.menuDot,
  clearMenuDot: hideTabBarAllRedDot,
  setMenu,
  getMenu,
  getImKicked: () => state.imKicked,
  setImKicked: (kicked: boolean) => void (state.imKicked = kicked),
  getOffLinePushData: pendingPush,
  setOffLinePushData: (payload: unknown) => void (state.pendingNotice = readNotice(payload)),
}

/** The global `ftr`: the shell's services for code from outside the app. The app's own code imports them by name. */
const ftr = {
  appData: {
    appConfig,
    appVersion: manifest.versionName,
    appNameTag: 'ftr',
    platform: tools.getCurrentPlatform(),
    statusH: tools.getStatusH(),
    /** For short sounds. Undefined until a user has signed in, because the login page plays no sounds. */
    plAudioCtx: undefined as Player | undefined,
  },
  store: { ...store, ...chatStore, ...badgeStore },
  http,
  tools,
  date: { fromDate, durationFormData, msFormMin },
  verify: { verifyPhone, verifyPlStaticAuth: hasLoginRight },
  uiHelper: { showToast, showLoading, hideLoading },
  im,
  globalData,
  sysAbility,
  tabbar: {
    getCVNTab,
    getMenuByPagepath,
    getMenuIndexByPagepath,
    showTabBarRedDot,
    hideTabBarRedDot,
    hideTabBarAllRedDot,
    setAppBadgeNumber,
  },
  action: { backLocationPage, actionToPage },
  updateAppUtils: { checkAppUpdate },
}

export function loadPL(): void {
  Object.assign(globalThis, { ftr })
  const stop = afterJump(async () => {
    if (!store.getToken())
      return
    stop()
    ftr.appData.plAudioCtx = (await import('@/kit/sound/player')).sharedPlayer
  })
}
