import type { LoginResult } from './login'
import { reactive } from 'vue'
import { wasProcessed } from '@/api/endpoint'
import { onAppShow } from '@/kit/app'
import { hideSplash } from '@/kit/device'
import { canReachServer, onNetworkChange } from '@/kit/network'
import { getToken } from '../utils/storage'
import { clearSession } from './leave'

/** What stands in place of the pages while the server is asked who is signed in: "silent" when it does not answer. */
export const startScreen = reactive({ view: '' as '' | 'asking' | 'silent' })

let choose: (choice: 'again' | 'leave') => void = () => {}
export const askAgain = () => choose('again')
/** To the login form, though the server still knows the user. */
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

/** Asks until the server has answered, the answer is no longer awaited, or the user prefers to sign in anew. */
export async function untilAnswered(ask: () => Promise<LoginResult | undefined>, view: typeof startScreen.view = 'asking', isAwaited = () => Boolean(getToken())): Promise<LoginResult | undefined> {
  try {
    for (startScreen.view = view; ; startScreen.view = 'asking') {
      const result = await ask()
      if (wasProcessed(result) || !isAwaited())
        return result
      startScreen.view = 'silent'
      hideSplash()
      if (await waitForChoice() === 'leave') {
        await clearSession(getToken())
        return result
      }
    }
  }
  finally {
    startScreen.view = ''
  }
}

/** For a start at which no page could open: the user is asked as above, then the app reloads. It first waits for the server, because without a network the browser would show its own error page. */
export async function startAgain(): Promise<void> {
  do {
    startScreen.view = 'silent'
    if (await waitForChoice() === 'leave')
      await clearSession(getToken())
    startScreen.view = 'asking'
  } while (!await canReachServer())
  location.reload()
}
