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
