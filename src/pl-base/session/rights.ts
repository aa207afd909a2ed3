import { hideLoading, showLoading, toast } from '@/kit/feedback'
import { navigate } from '@/kit/pages'
import { logFailure } from '../utils/log'
import { getAllMenu, getAuthConfigSync } from '../utils/storage'

/** Whether the login includes a right, such as "app:av:visit:create", or any right of a kind, such as "app:av:*". For code outside the app: pages call `hasBadgeRight`. */
export function hasLoginRight(code: string): boolean {
  const rights = getAuthConfigSync()
  const [kind] = code.split('*')
  return rights.includes('*') || rights.includes(code) || (code.includes('*') && rights.join(',').includes(kind!))
}

/** The applications that can be checked, with the menu that opens each one. Null: no menu opens it, so the answer is always "2". */
const productions = { card: 'APP_GP', dizev: 'APP_DLN', all: null, flow: null }

export interface Access { code: '0' | '2' | '-1' }

/** Checks whether the user has the application `production`. "0": yes, "2": no. Opens nothing. */
export async function verifyEstateByProductionNoredirct({ production = '' }): Promise<Access | false> {
  if (!Object.hasOwn(productions, production)) {
    toast('暂不支持该应用')
    return false
  }
  const appCode = productions[production as keyof typeof productions]
  return { code: getAllMenu().some(({ code }) => code === appCode) ? '0' : '2' }
}

/** The same check. Then it opens `redirectUrl`, or a page that says that the user does not have the application. */
export async function verifyEstateByProduction({ production = '', redirectUrl = '' }): Promise<Access | false> {
  const access = await verifyEstateByProductionNoredirct({ production })
  if (!access)
    return false
  try {
    showLoading({ mask: true })
    if (access.code === '2')
      await navigate('/pages/excessive/index', { navTitle: '暂无权限', title: '您跳转的应用暂无权限', des: '请返回' })
    else if (redirectUrl)
      await navigate(redirectUrl)
    return access
  }
  catch (error) {
    logFailure('verifyEstateByProduction', error)
    return { code: '-1' }
  }
  finally {
    hideLoading()
  }
}
