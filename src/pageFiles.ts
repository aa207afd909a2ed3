import type { Component } from 'vue'
import './pages.css'

type Module = () => Promise<{ default: Component }>

const files = import.meta.glob<{ default: Component }>([
  './{pl-base/pages,pages,plapp-*}/**/*.vue',
  '!./**/components/**',
  '!./pl-base/pages/login/smsLogin.vue',
])
const unbuilt: Module = () => import('./components/UnbuiltPage.vue')

export const loadFile = async (path: string) => (await (files[`.${path}.vue`] ?? unbuilt)()).default
