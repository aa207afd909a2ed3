import type { PageSettings } from '@/kit/pages'
import SmsLogin from './pl-base/pages/login/smsLogin.vue'

/** Every start needs the login page; the long list of the others comes with the first of them. */
export const loginPage: Record<string, PageSettings> = { '/pl-base/pages/login/smsLogin': { exitsOnBack: true, load: async () => SmsLogin } }
export const loadOtherPages = async () => (await import('./pageFiles')).pages
