import type { Component } from 'vue'
import type { PageSettings } from '@/kit/pages'
import { pageTable } from './pageTable'
import './pages.css'

const files = import.meta.glob<{ default: Component }>([
  './{pl-base/pages,pages,plapp-*}/**/*.vue',
  '!./**/components/**',
  '!./pl-base/pages/login/smsLogin.vue',
])

const load = async (path: string) => (await files[`.${path}.vue`]!()).default

const rows = Object.entries(pageTable).map(([path, row]) => [path, { ...row, load: () => load(path) }])
export const pages: Record<string, PageSettings> = Object.fromEntries(rows)
