import { createApp } from 'vue'
import { startApp } from '@/kit/app'
import { hideSplash, readSystem } from '@/kit/device'
import { reportError } from '@/kit/events'
import { withLoading } from '@/kit/feedback'
import { watchKeyboard } from '@/kit/keyboard'
import { onNewDay } from '@/kit/midnight'
import { isNative } from '@/kit/native'
import { watchNetwork } from '@/kit/network'
import { definePages } from '@/kit/pages'
import { phoneRecordings } from '@/work/keptSounds/phoneRecordings'
import { stageSounds } from '@/work/keptSounds/stageSounds'
import App from './App.vue'
import { explainPrompts } from './components/permission'
import { onMissingCode } from './missingCode'
import { loadOtherPages, loginPage } from './pages'
import { connectApi } from './pl-base/http'
import { launch, resolveFirstPage } from './pl-base/launch'
import { getBarMenus } from './pl-base/menus'
import { isOutsider } from './pl-base/session/outsider'
import { startAgain } from './pl-base/session/startScreen'
import { state } from './pl-base/state'
import { logFailure } from './pl-base/utils/log'
import { getToken, openAppStorage } from './pl-base/utils/storage'
import { refreshToday } from './utils/today'
import { isRecord } from './utils/types'
import './style.css'

/** An iPhone changes the look of a pressed button only if the page listens for touches. */
document.addEventListener('touchstart', () => {}, { passive: true })

/** Fetches the code of the user's home page while the server checks the login. Loading the tab bar also loads the code that all home pages share. */
function prefetchHomePage(): void {
  const home = getBarMenus()[0]?.pagePath
  if (getToken() && home)
    Promise.all([loadOtherPages().then(pages => pages[home]?.load()), import('./components/PlTabBar.vue')]).catch(() => {})
}

async function start(): Promise<void> {
  await Promise.all([openAppStorage(), readSystem(), watchKeyboard(), watchNetwork()])
  connectApi()
  launch()
  explainPrompts()
  onNewDay(refreshToday)
  const app = createApp(App)
  app.config.errorHandler = (error) => {
    // The request core has already shown the user why a request was refused.
    if (isRecord(error) && 'code' in error)
      return logFailure('request', error)
    console.error(error)
    reportError(error)
  }
  app.mount('#app')
  prefetchHomePage()
  await startApp()
  if (matchMedia('(any-pointer: fine)').matches)
    import('@/kit/mouse').then(({ emulateTouch }) => emulateTouch())
  if (isNative)
    import('@/kit/pages/backGestures').then(({ watchBackGestures }) => watchBackGestures())
  if (phoneRecordings.all().length)
    import('@/work/keptSounds/phoneRecord').then(({ resumePhoneRecord }) => resumePhoneRecord())
  if (stageSounds.all().length)
    import('@/work/keptSounds/meetingSound').then(({ resumeMeetingSound }) => resumeMeetingSound())
  await definePages(loginPage, {
    resolveAddress: resolveFirstPage,
    loadOthers: loadOtherPages,
    withLoading,
    onMissingCode,
    getHomes: () => state.menus.filter(({ contentType }) => contentType === 'page').map(({ pagePath }) => pagePath),
    isOutsider,
  }).catch((error) => {
    reportError(error)
    startAgain()
  })
  // Fetched a moment after the first page. The dialog for questions must open without a network, too, and the user needs the list of the other pages after the login.
  setTimeout(() => Promise.all([import('./components/popup/ConfirmHost.vue'), loadOtherPages()]).catch(() => {}), 1000)
  if (isNative)
    import('@/kit/phoneFiles').then(({ removeOldFiles }) => removeOldFiles()).catch(error => logFailure('old files', error))
}

// Also after an error, or the user would see nothing but the phone's start picture.
start().finally(hideSplash)
