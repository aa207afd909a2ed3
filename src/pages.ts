import type { Component } from 'vue'
import type { PageSettings } from '@/kit/pages'
import { pageTable } from './pageTable'

type Module = () => Promise<{ default: Component }>

const files = import.meta.glob<{ default: Component }>([
  './{pl-base/pages,pages,plapp-*}/**/*.vue',
  '!./**/components/**',
  './plapp-aicard/resouce/components/bind.vue',
])
const unbuilt: Module = () => import('./components/UnbuiltPage.vue')

export const pages: Record<string, PageSettings> = Object.fromEntries(Object.entries(pageTable).map(([path, row]) => {
  const file = files[`.${path}.vue`] ?? unbuilt
  return [path, { ...row, load: async () => (await file()).default }]
}))
