import { createApp } from 'vue'
import { reportError, startApp } from '@/kit/app'
import { readSystem } from '@/kit/device'
import { watchKeyboard } from '@/kit/keyboard'
import { watchNetwork } from '@/kit/network'
import { definePages } from '@/kit/pages'
import App from './App.vue'
import { explainPrompts } from './components/permission'
import { pages } from './pages'
import { connectApi } from './pl-base/http'
import { firstPage, launch } from './pl-base/launch'
import { state } from './pl-base/state'
import { openAppStorage } from './pl-base/utils/storage'
import './style.css'

async function start(): Promise<void> {
  await Promise.all([openAppStorage(), readSystem(), watchKeyboard(), watchNetwork()])
  connectApi()
  launch()
  explainPrompts()
  const app = createApp(App)
  app.config.errorHandler = (error) => {
    console.error(error)
    reportError(error)
  }
  app.mount('#app')
  await startApp()
  await definePages(pages, {
    first: firstPage,
    homes: () => state.menus.filter(({ contentType }) => contentType === 'page').map(({ pagePath }) => pagePath),
  })
}

start()
