import { hideLoading, showLoading, toast } from '@/kit/feedback'
import { navigate } from '@/kit/pages'
import { logFailure } from '../utils/log'
import { getAllMenu, getAuthConfigSync } from '../utils/storage'

/** For code outside the app; pages ask `hasBadgeRight`. Whether the login allows something, such as "app:av:visit:create"; "app:av:*" asks for any of a kind. */
export function hasLoginRight(code: string): boolean {
  const rights = getAuthConfigSync()
  const [kind] = code.split('*')
  return rights.includes('*') || rights.includes(code) || (code.includes('*') && rights.join(',').includes(kind!))
}

/** The applications that pages may ask for, with the menu that opens each. Null: no menu does, so the answer is always "2". */
const productions = { card: 'APP_GP', dizev: 'APP_DLN', all: null, flow: null }

export interface Access { code: '0' | '2' | '-1' }

/** "0": the user has the application, "2": they do not. Opens nothing. */
export async function verifyEstateByProductionNoredirct({ production = '' }): Promise<Access | false> {
  if (!Object.hasOwn(productions, production)) {
    toast('暂不支持该应用')
    return false
  }
  const wanted = productions[production as keyof typeof productions]
  return { code: getAllMenu().some(({ code }) => code === wanted) ? '0' : '2' }
}

/** The same, and opens the page or says why not. */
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
