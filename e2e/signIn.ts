import type { Page } from 'playwright-core'
import { demo } from './browser'

/** Through the login form, as a consultant does it. */
export async function signIn(page: Page, phone = demo.phone, code = demo.code): Promise<void> {
  await page.getByPlaceholder('请输入手机号').fill(phone)
  await page.getByText('获取验证码').click()
  await page.getByText('后重新获取').waitFor()
  await page.getByPlaceholder('请输入验证码').fill(code)
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '登录', exact: true }).click()
}

/** Signs a user in on the server, and returns what a phone has stored afterwards. */
export async function createLoginState(url: string, username = demo.phone) {
  const reply = await fetch(`${url}login`, { method: 'POST', body: JSON.stringify({ username, password: demo.password }) })
  const { data: token } = await reply.json() as { data: string }
  const stored = { _FTR_PL_TOKEN: token, _FTR_PL_ACCOUNT_INFO: username, _FTR_PL_USER_INFO: { userinfo: { id: 'known' } } }
  const localStorage = Object.entries(stored).map(([name, value]) => ({ name, value: JSON.stringify(value) }))
  return { cookies: [], origins: [{ origin: new URL(url).origin, localStorage }] }
}
