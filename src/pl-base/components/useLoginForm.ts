import { ref } from 'vue'
import { onShow, relaunch, useQuery } from '@/kit/pages'
import { LOGIN_PAGE } from '../session/leave'
import { replaceSession, startSession } from '../session/login'
import { getToken } from '../utils/storage'
import { getLocalAccount } from './localAccount'

/** The shared part of both login forms, with an SMS code and with a password. */
export function useLoginForm() {
  /** `changeCount`: another account is added while one is signed in. */
  const { phone = '', changeCount } = useQuery<{ phone?: string, changeCount?: string }>()
  const username = ref(phone)

  onShow(() => {
    if (changeCount && !getToken())
      relaunch(LOGIN_PAGE)
    else
      username.value ||= getLocalAccount()
  })

  return { changeCount, username, agreed: ref(false), enter: changeCount ? replaceSession : startSession }
}
