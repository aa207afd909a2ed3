import type { PageSettings } from '@/kit/pages'
import SmsLogin from './pl-base/pages/login/smsLogin.vue'

/** Only the login page is in the first bundle. The long list of all other pages is loaded later. */
export const loginPage: Record<string, PageSettings> = { '/pl-base/pages/login/smsLogin': { exitsOnBack: true, load: async () => SmsLogin } }
export const loadOtherPages = async () => (await import('./pageFiles')).pages
