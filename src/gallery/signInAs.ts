import { login } from '@/api/account'
import { switchProject } from '@/api/saas'
import { readBadgeRights } from '@/pl-base/session/badgeRights'
import { fetchLoginInfo } from '@/pl-base/session/tenant'
import { setLoginInfoSync } from '@/pl-base/utils/storage'

export async function signInAs(username: string): Promise<void> {
  await login({ username, password: 'Sonvera2026' })
  setLoginInfoSync((await fetchLoginInfo()).data)
  await switchProject({ projectId: '501' })
  await readBadgeRights()
}
