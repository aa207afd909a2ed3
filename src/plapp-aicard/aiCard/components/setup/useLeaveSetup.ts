import { withLoading } from '@/kit/feedback'
import { back, useQuery } from '@/kit/pages'
import { openUserHome, upUserInfo } from '@/pl-base/session/login'

export interface SetupQuery {
  deviceNo: string
  estateId: string
  /** "app": the app itself offered the set-up after its start; "device": the user came from their badges. */
  source: string
  /** "true": the start of the app waits for the set-up, and the home page opens after it. */
  hasRefreshPage: string
}

/** Leaves the set-up of a badge: goes back to the page before, or opens the home page. */
export function useLeaveSetup() {
  const { source, hasRefreshPage } = useQuery<SetupQuery>()
  const isFromApp = source === 'app'
  const openHome = () => withLoading(openUserHome, { mask: true })

  async function leave() {
    if (isFromApp && hasRefreshPage === 'true')
      return openHome()
    await back()
    if (isFromApp)
      await upUserInfo()
  }

  return { isFromApp, openHome, leave }
}
