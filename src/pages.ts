import type { PageSettings } from '@/kit/pages'
import { pageTable } from './pageTable'
import SmsLogin from './pl-base/pages/login/smsLogin.vue'

/** Every start needs the login page; the long list of the other files comes with the first of them. */
const load = async (path: string) => path === '/pl-base/pages/login/smsLogin' ? SmsLogin : (await import('./pageFiles')).loadFile(path)

export const pages: Record<string, PageSettings> = Object.fromEntries(Object.entries(pageTable).map(([path, row]) => [path, { ...row, load: () => load(path) }]))
