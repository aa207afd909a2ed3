import type { Component } from 'vue'
import { createApp } from 'vue'
import App from '@/App.vue'
import { startApp } from '@/kit/app'
import { readSystem } from '@/kit/device'
import { definePages } from '@/kit/pages'
import { connectApi } from '@/pl-base/http'
import { openAppStorage } from '@/pl-base/utils/storage'
import { signInAs } from './signInAs'
import '@/style.css'
import '@/pages.css'

/** The blocks of `src/components` in their states. A file of `blocks/` is a page here, and opens as `#/AppButton`. */
const blocks = import.meta.glob<{ default: Component }>('./blocks/*.vue')
const nameOf = (file: string) => file.replace(/.*\/|\.vue$/g, '')

async function start(): Promise<void> {
  await Promise.all([openAppStorage(), readSystem()])
  connectApi()
  await signInAs('13600002085')
  createApp(App).mount('#app')
  await startApp()
  await definePages({
    '/': { load: async () => (await import('./Contents.vue')).default },
    ...Object.fromEntries(Object.entries(blocks).map(([file, load]) => [`/${nameOf(file)}`, { load: async () => (await load()).default }])),
  }, { resolveAddress: address => address ?? '/', getHomes: () => ['/'] })
}

start()
