import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { expectErrors, openApp, openSignedIn, useApp, waitForTopPage } from './app'
import { signIn } from './signIn'

useApp()

const home = '/plapp-customer/customer/index'
const login = '/pl-base/pages/login/smsLogin'
const toast = (page: Page, text: string) => page.getByRole('status').getByText(text).waitFor()
const stored = (page: Page, key: string) => page.evaluate(key => JSON.parse(localStorage.getItem(key) ?? 'null'), key)

it('signs in by SMS code, reports missing input, and stays signed in after a reload', async () => {
  const page = await openApp()
  await page.clock.install()
  await page.getByPlaceholder('请输入手机号').fill('136 0000 2085')
  await page.getByPlaceholder('请输入验证码').fill('000000')
  const button = page.getByRole('button', { name: '登录', exact: true })
  await button.click()
  await toast(page, '请勾选并同意协议')
  await page.getByRole('checkbox').click()
  await button.click()
  await toast(page, '请先发送验证码')
  await page.getByText('获取验证码').click()
  await toast(page, '验证码发送成功')
  await page.getByText(/^\d\ds 后重新获取$/).waitFor()
  // A code is valid only for the phone number that it was sent to.
  await page.getByPlaceholder('请输入手机号').fill('136 0000 2106')
  await page.getByText('获取验证码', { exact: true }).waitFor()
  await button.click()
  await toast(page, '请先发送验证码')
  await page.getByPlaceholder('请输入手机号').fill('+86 136 0000 2085')
  await page.getByPlaceholder('请输入验证码').press('Enter')
  await toast(page, '验证码错误')
  expect(await stored(page, '_FTR_PL_TOKEN')).toBeNull()
  // The user spends a minute in another app. Meanwhile, no timer of this app runs.
  await page.clock.fastForward('01:00')
  await page.getByText('获取验证码', { exact: true }).waitFor()

  await page.getByLabel('请输入验证码').fill('123 456 ')
  await button.click()
  await waitForTopPage(page, home)
  await page.reload()
  await waitForTopPage(page, home)
  await page.goto(page.url().split('#')[0]!)
  await waitForTopPage(page, home)
})

it('asks the user to update the phone\'s system if the browser is too old', async () => {
  const page = await openApp()
  await page.addInitScript(() => void Reflect.deleteProperty(window, 'CSSLayerBlockRule'))
  await page.reload({ waitUntil: 'networkidle' })
  expect(await page.getByText('请升级手机系统').isVisible()).toBe(true)
})

it('returns to the login form with the phone number when the login has expired, and then opens the requested page', async () => {
  const page = await openSignedIn()
  expectErrors('status of 401')
  await page.route('**/saas/**', route => route.fulfill({ status: 401, json: {} }))
  await page.evaluate(() => void (location.hash = '/pages/workbench/index'))
  await waitForTopPage(page, login)
  expect(await page.getByPlaceholder('请输入手机号').inputValue()).toBe('13600002085')
  expect(await stored(page, '_FTR_PL_TOKEN')).toBeNull()
  await page.unroute('**/saas/**')
  await signIn(page)
  await waitForTopPage(page, '/pages/workbench/index')
})

it.each([
  ['13600002191', '您的账号未绑定租户，无功能操作权限'],
  ['13600002192', '您的账号已被禁用，无功能操作权限'],
  ['13600002193', '租户已禁用'],
])('refuses the sign-in of %s: %s', async (phone, text) => {
  const page = await openApp()
  await signIn(page, phone)
  await page.getByText(text, { exact: true }).waitFor()
  expect(await stored(page, 'moreCount')).toEqual([])
})

it.each([[[]], [null]])('keeps a user without a project on the login form (project list: %j)', async (estateList) => {
  const page = await openApp()
  await page.route('**/tenant-and-estate/by-user-id*', async (route) => {
    const response = await route.fetch()
    const { data, ...envelope } = await response.json()
    await route.fulfill({ response, json: { ...envelope, data: data.map((tenant: object) => ({ ...tenant, estateList })) } })
  })
  await signIn(page, '13600002194')
  await page.getByRole('button', { name: '登录', exact: true }).waitFor()
  await waitForTopPage(page, login)
})

it('restores the chats and the menu after a reload on the terms page', async () => {
  const page = await openSignedIn('/pages/message/index')
  await page.getByLabel('切换角色').click()
  for (const name of ['账户设置', '关于我们', '服务协议'])
    await page.getByRole('button', { name }).click()
  await waitForTopPage(page, '/pl-base/pages/webview/webview')
  await page.reload()
  await waitForTopPage(page, '/pl-base/pages/webview/webview')
  for (const path of ['/pl-base/pages/set/argments', '/pl-base/pages/set/set', '/pages/message/index']) {
    await page.goBack()
    await waitForTopPage(page, path)
  }
  await page.getByText('云栖江湾销售一组').waitFor()
  await page.getByRole('button', { name: '客户', exact: true }).waitFor()
})

it('opens another project on reload if the current one has been disabled', async () => {
  const page = await openSignedIn('/plapp-aicard/resouce/index')
  const refuse = { json: { code: '1', msg: '项目已禁用', data: null } }
  await page.route('**/501/appList*', route => route.fulfill(refuse))
  await page.route('**/session/switch-project*', route => route.request().postDataJSON().projectId === '501' ? route.fulfill(refuse) : route.continue())
  await page.reload()
  await waitForTopPage(page, home)
  await page.getByText('禾景天境').waitFor()
})

it('opens another project at the start if the last one offers no application of this app', async () => {
  const page = await openSignedIn()
  await page.route('**/501/appList*', route => route.fulfill({ json: { code: '0', data: [{ code: 'APP_OTHER', name: '' }] } }))
  await page.goto(page.url().split('#')[0]!)
  await page.getByText('禾景天境').waitFor()
  await waitForTopPage(page, home)
})

it('gives a consultant who has become a manager the manager\'s pages after a reload', async () => {
  const page = await openSignedIn('/plapp-beta/customerTrim/index')
  await page.route('**/user/estate/info*', route => route.fulfill({ json: { code: '0', data: { estateRole: { roleCode: 'projectMgr', roleName: '项目经理' } } } }))
  await page.reload()
  await page.getByText('全部销售顾问').waitFor()
})

it.each([
  ['a notice', `?launch=${encodeURIComponent('{"path":"/pages/excessive/index","p":{"title":"通知内容"}}')}`, '/pages/excessive/index?title=通知内容'],
  ['a shared address', '#/pages/excessive/index?title=通知内容', '/pages/excessive/index?title=通知内容'],
  ['a link from another app', `?launch=${encodeURIComponent('sonvera://ftrRecordDetail?from=third&oppId=11005')}`, '/plapp-aicard/resouce/detail?id='],
])('opens the page of %s after the sign-in, even if the phone reloads the login form meanwhile', async (_, address, opened) => {
  const page = await openApp(address)
  await waitForTopPage(page, login)
  await page.waitForLoadState('networkidle')
  await page.reload()
  await signIn(page)
  await page.waitForURL(({ hash }) => decodeURIComponent(hash).startsWith(`#${opened}`))
})

it.each(['blocked', 'switched off'])('starts in a browser whose storage is %s', async (state) => {
  const page = await openApp()
  expectErrors('SecurityError', 'storage TypeError')
  await page.addInitScript(state => ['localStorage', 'sessionStorage'].forEach(name => Object.defineProperty(window, name, {
    get() {
      if (state === 'switched off')
        return null
      throw new DOMException('Access is denied', 'SecurityError')
    },
  })), state)
  await page.reload()
  await page.getByPlaceholder('请输入手机号').waitFor()
})

it('opens a page without a login only if it is shared with outsiders, and offers them no update', async () => {
  const page = await openApp('#/plapp-customer/portrait/index?type=outside&key=1')
  await waitForTopPage(page, '/plapp-customer/portrait/index')
  await page.route('**/upgrade/latest*', route => route.fulfill({ json: { code: 0, data: { version: '99.0.0' } } }))
  const isBack = page.waitForResponse('**/upgrade/latest*')
  await page.evaluate(() => {
    for (const hidden of [true, false]) {
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }
  })
  await isBack
  await page.waitForTimeout(500)
  await waitForTopPage(page, '/plapp-customer/portrait/index')
  await page.evaluate(() => void (location.hash = '/plapp-customer/portrait/index?key=1'))
  await page.getByPlaceholder('请输入手机号').waitFor()
})

it('lets somebody without a login go back from a shared page to where the link was', async () => {
  const page = await openApp('#/plapp-resources/shares/files?id=yunqi-plans')
  await page.getByText('高层').click()
  await page.getByText('108㎡三房').waitFor()
  await page.goBack()
  await page.waitForURL('about:blank')
})

it('goes back page by page, even after a reload, and leaves the app from the home page', async () => {
  const page = await openSignedIn()
  await page.getByRole('button', { name: '工牌' }).click()
  await page.getByRole('button', { name: '录音文件' }).click()
  await page.locator('article').last().getByRole('heading').click()
  await waitForTopPage(page, '/plapp-aicard/resouce/detail')
  await page.reload()
  await waitForTopPage(page, '/plapp-aicard/resouce/detail')
  await page.goBack()
  await waitForTopPage(page, '/plapp-aicard/resouce/index')
  await page.goBack()
  await waitForTopPage(page, '/plapp-aicard/aiCard/cardList')
  await page.getByRole('button', { name: '客户' }).click()
  await waitForTopPage(page, home)
  await expect.poll(async () => {
    await page.goBack()
    return page.url()
  }).toBe('about:blank')
})

it('lets the user leave the app from a home page reopened after a reload', async () => {
  const badge = '/plapp-aicard/aiCard/cardList'
  const page = await openSignedIn(badge, '13600002104')
  await page.getByRole('button', { name: '控制台' }).click()
  await waitForTopPage(page, '/plapp-aicard/control/index')
  await page.reload()
  await page.getByRole('button', { name: '返回' }).click()
  await waitForTopPage(page, badge)
  await expect.poll(async () => {
    await page.goBack()
    return page.url()
  }).toBe('about:blank')
})

it('waits for the network at the start only if the server cannot be reached', async () => {
  const page = await openApp()
  const say = (text: string) => page.getByText(text).or(page.getByPlaceholder(text)).waitFor()
  await page.addInitScript(() => Object.defineProperty(navigator, 'onLine', { get: () => !sessionStorage.offline }))
  await page.evaluate(() => sessionStorage.setItem('offline', '1'))
  await page.reload()
  await say('请输入手机号')

  expectErrors('net::ERR_FAILED')
  await page.route('**', route => route.request().method() === 'HEAD' ? route.abort() : route.continue())
  await page.reload()
  await say('暂无网络')
  await page.evaluate(() => {
    sessionStorage.clear()
    window.dispatchEvent(new Event('online'))
  })
  await say('请输入手机号')
})

it('keeps the user signed in if entering the project fails, and loads the permissions on retry', async () => {
  const page = await openApp()
  expectErrors('net::ERR_FAILED')
  for (const lost of ['**/session/switch-project*', '**/user/estate/info*', '**/ai-voice/permission*'])
    await page.route(lost, route => route.abort(), { times: 1 })
  await signIn(page)
  await page.getByRole('button', { name: '重试' }).click()
  await waitForTopPage(page, home)
  expect(await page.evaluate(() => [localStorage._FTR_PL_SELECT_ESTATE_ROLE_INFO, localStorage._AI_CARD_PERMISSION].join())).toMatch(/consultant.*app:av/)
})

it('keeps the user signed in while the server fails, and starts when it answers again', async () => {
  const page = await openApp()
  const silent = '**/v2/user/info*'
  expectErrors('status of 502', 'status of 429')
  await page.route(silent, route => route.fulfill({ status: 429, json: { code: 429, message: 'Too Many Requests' } }))
  await signIn(page)
  await page.getByText('服务器暂时没有响应').waitFor()
  await page.reload()
  await page.getByText('服务器暂时没有响应').waitFor()
  await page.unroute(silent)
  await page.getByRole('button', { name: '重试' }).click()
  await waitForTopPage(page, home)

  await page.route(silent, route => route.fulfill({ status: 502, body: 'Bad Gateway' }))
  await page.reload()
  await page.getByText('服务器暂时没有响应').waitFor()
  await page.unroute(silent)
  await page.evaluate(() => void window.dispatchEvent(new Event('online')))
  await waitForTopPage(page, home)

  await page.route(silent, route => route.fulfill({ status: 502, body: 'Bad Gateway' }))
  await page.reload()
  await page.getByRole('button', { name: '重新登录' }).click()
  await page.getByPlaceholder('请输入手机号').waitFor()
  expect(await stored(page, '_FTR_PL_TOKEN')).toBeNull()
})
