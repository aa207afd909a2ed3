import type { LoginResult } from './login'
import { reactive } from 'vue'
import { isAnswer } from '@/api/endpoint'
import { onAppShow } from '@/kit/app'
import { hideSplash } from '@/kit/device'
import { onNetwork, reachesServer } from '@/kit/network'
import { getToken } from '../utils/storage'
import { leaveSession } from './leave'

/** What stands in place of the pages while the server is asked who is signed in: "silent" when it does not answer. */
export const entry = reactive({ view: '' as '' | 'asking' | 'silent' })

let choose: (way: 'again' | 'leave') => void = () => {}
export const askAgain = () => choose('again')
/** To the login form, though the server still knows the user. */
export const signInAnew = () => choose('leave')

const PAUSE = 30000

/** Waits for the user's tap. "again" is also chosen when the network is back, when the user returns to the app, and after a while. */
function nextChoice(): Promise<'again' | 'leave'> {
  return new Promise((resolve) => {
    const timer = setTimeout(() => choose('again'), PAUSE)
    const stops = [() => clearTimeout(timer), onAppShow(() => choose('again')), onNetwork(({ connected }) => connected && choose('again'))]
    choose = (way) => {
      stops.forEach(stop => stop())
      resolve(way)
    }
  })
}

/** Asks until the server has answered, the answer is no longer awaited, or the user prefers to sign in anew. */
export async function untilAnswered(ask: () => Promise<LoginResult | undefined>, view: typeof entry.view = 'asking', isAwaited = () => Boolean(getToken())): Promise<LoginResult | undefined> {
  try {
    for (entry.view = view; ; entry.view = 'asking') {
      const result = await ask()
      if (isAnswer(result) || !isAwaited())
        return result
      entry.view = 'silent'
      hideSplash()
      if (await nextChoice() === 'leave') {
        await leaveSession(getToken())
        return result
      }
    }
  }
  finally {
    entry.view = ''
  }
}

/** For a start at which no page could open: the user is asked as above, then the app reloads. It first waits for the server, because without a network the browser would show its own error page. */
export async function startAgain(): Promise<void> {
  do {
    entry.view = 'silent'
    if (await nextChoice() === 'leave')
      await leaveSession(getToken())
    entry.view = 'asking'
  } while (!await reachesServer())
  location.reload()
}
