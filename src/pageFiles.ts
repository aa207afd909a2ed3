import type { Component } from 'vue'
import type { PageSettings } from '@/kit/pages'
import { withLoading } from '@/kit/feedback'
import { pageStack } from '@/kit/pages'
import { pageTable } from './pageTable'
import './pages.css'

const files = import.meta.glob<{ default: Component }>([
  './{pl-base/pages,pages,plapp-*}/**/*.vue',
  '!./**/components/**',
  '!./pl-base/pages/login/smsLogin.vue',
])

const load = async (path: string) => (await files[`.${path}.vue`]!()).default

/** On a slow line the page that was tapped on says that something comes. */
const loadFor = (path: string) => pageStack().length ? withLoading(load(path)) : load(path)

const rows = Object.entries(pageTable).map(([path, row]) => [path, { ...row, load: () => loadFor(path) }])
export const pages: Record<string, PageSettings> = Object.fromEntries(rows)
