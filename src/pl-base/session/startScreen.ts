import type { LoginResult } from './login'
import { reactive } from 'vue'
import { wasProcessed } from '@/api/endpoint'
import { onAppShow } from '@/kit/app'
import { hideSplash } from '@/kit/device'
import { canReachServer, onNetworkChange } from '@/kit/network'
import { getToken } from '../utils/storage'
import { forgetLogin } from './leave'

/** The screen that covers the pages while the app asks the server who is signed in. "silent": the server does not answer. */
export const startScreen = reactive({ view: '' as '' | 'asking' | 'silent' })

let choose: (choice: 'again' | 'leave') => void = () => {}
export const askAgain = () => choose('again')
/** Opens the login form, although the stored login may still be valid. */
export const signInAnew = () => choose('leave')

const RETRY_DELAY_MS = 30000

/** Waits for the user's tap. "again" is also chosen when the network is back, when the user returns to the app, and after a while. */
function waitForChoice(): Promise<'again' | 'leave'> {
  return new Promise((resolve) => {
    const timer = setTimeout(() => choose('again'), RETRY_DELAY_MS)
    const stops = [() => clearTimeout(timer), onAppShow(() => choose('again')), onNetworkChange(({ connected }) => connected && choose('again'))]
    choose = (choice) => {
      stops.forEach(stop => stop())
      resolve(choice)
    }
  })
}

/** Calls `ask` until the server has answered, `isAwaited` returns false, or the user chooses to sign in again. */
export async function untilAnswered(ask: () => Promise<LoginResult | undefined>, view: typeof startScreen.view = 'asking', isAwaited = () => Boolean(getToken())): Promise<LoginResult | undefined> {
  try {
    for (startScreen.view = view; ; startScreen.view = 'asking') {
      const result = await ask()
      if (wasProcessed(result) || !isAwaited())
        return result
      startScreen.view = 'silent'
      hideSplash()
      if (await waitForChoice() === 'leave') {
        await forgetLogin(getToken())
        return result
      }
    }
  }
  finally {
    startScreen.view = ''
  }
}

/** Called if no page could open at the start. The user can try again or sign in again, and then the app reloads. It first waits for the server, because without a network the browser would show its own error page. */
export async function startAgain(): Promise<void> {
  do {
    startScreen.view = 'silent'
    if (await waitForChoice() === 'leave')
      await forgetLogin(getToken())
    startScreen.view = 'asking'
  } while (!await canReachServer())
  location.reload()
}
