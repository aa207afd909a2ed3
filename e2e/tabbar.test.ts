import type { Page } from 'playwright-core'
import process from 'node:process'
import { toDataURL } from 'qrcode'
import { afterEach, expect, it } from 'vitest'
import { expectErrors, goTo, holdRequests, openApp, openSignedIn, useApp, waitForTopPage } from './app'
import { signIn } from './signIn'
import { drag } from './touch'

useApp()
afterEach(() => void delete process.env.SONVERA_RELEASE)

const bar = (page: Page) => page.locator('nav').last()
const tab = (page: Page, name: string) => bar(page).getByRole('button', { name })
const current = (page: Page) => bar(page).locator('[aria-current=true]').allInnerTexts()

it('opens pages from the tab bar, and all other pages from "more"', async () => {
  const page = await openSignedIn()
  expect(await bar(page).getByRole('button').allInnerTexts()).toEqual(['客户', '工牌', '消息', '数据', '更多'])
  await tab(page, '工牌').click()
  await waitForTopPage(page, '/plapp-aicard/aiCard/cardList')
  expect(await current(page)).toEqual(['工牌'])

  await tab(page, '更多').click()
  expect(await current(page)).toEqual(['更多'])
  await tab(page, '工牌').click()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  expect(await current(page)).toEqual(['工牌'])

  await tab(page, '更多').click()
  await page.getByRole('dialog').getByText('通讯录').click()
  await waitForTopPage(page, '/pages/addressBook/index')
  expect(await current(page)).toEqual([])

  await page.waitForLoadState('networkidle')
  await holdRequests(page, '**/assets/*.js')
  await tab(page, '消息').click()
  await page.getByRole('progressbar').waitFor()
  await tab(page, '数据').click()
  await page.getByRole('progressbar').waitFor()
  await page.goBack()
  await expect.poll(() => current(page)).toEqual([])
})

it('leaves a home page whose first answer never arrives', async () => {
  const page = await openSignedIn()
  await holdRequests(page, '**/customer/customer/list?*')
  await page.reload()
  await page.getByRole('progressbar').waitFor()
  await tab(page, '更多').click()
  await tab(page, '消息').click()
  await waitForTopPage(page, '/pages/message/index')

  await tab(page, '客户').click()
  await page.getByRole('progressbar').waitFor()
  await tab(page, '更多').click()
  await page.getByRole('dialog').getByText('通讯录').click()
  await waitForTopPage(page, '/pages/addressBook/index')
})

it('shows red dots on the tabs, and on "more" for the pages behind it', async () => {
  const page = await openSignedIn()
  const dotted = (name: string) => page.getByRole('button', { name: `有新消息 ${name}` })
  const mark = (id: string) => page.evaluate(id => (globalThis as any).ftr.tabbar.showTabBarRedDot(id), id)
  await mark('card')
  await dotted('工牌').waitFor()
  expect(await dotted('更多').count()).toBe(0)
  await mark('addressBook')
  await dotted('更多').click()
  await dotted('通讯录').waitFor()
})

it('lets the user rearrange the tab bar by dragging, and keeps the new order', async () => {
  const who = '13600002102'
  const page = await openSignedIn(undefined, who)
  const item = (name: string) => page.getByRole('listitem').filter({ hasText: name })
  /** The lower one of the editor's two lists. */
  const onBar = () => page.getByRole('dialog').last().getByRole('list').last().getByRole('listitem').allInnerTexts()
  await tab(page, '更多').click()
  await page.getByRole('dialog').getByText('通讯录').click()
  await waitForTopPage(page, '/pages/addressBook/index')
  await tab(page, '更多').click()
  await page.getByText('编辑').click()
  await drag(item('通讯录'), item('工牌'))
  expect(await onBar(), 'four are the limit').toEqual(['客户', '工牌', '消息', '数据'])
  await drag(item('工牌'), item('盘客'))
  await expect.poll(onBar).toEqual(['客户', '消息', '数据'])
  await page.getByLabel('返回').click()
  await item('工牌').waitFor({ state: 'hidden' })
  expect(await bar(page).textContent()).toContain('工牌')

  await page.getByText('编辑').click()
  expect(await onBar(), 'what was given up is gone').toEqual(['客户', '工牌', '消息', '数据'])
  await drag(item('工牌'), item('盘客'))
  await expect.poll(onBar).toEqual(['客户', '消息', '数据'])
  await drag(item('通讯录'), item('数据'))
  await expect.poll(onBar).toHaveLength(4)
  await drag(item('通讯录'), item('客户'))
  await expect.poll(onBar).toEqual(['通讯录', '客户', '消息', '数据'])
  await page.getByText('完成').click()
  const arranged = ['通讯录', '客户', '消息', '数据', '更多']
  await expect.poll(() => bar(page).getByRole('button').allInnerTexts()).toEqual(arranged)
  await tab(page, '更多').click()
  await expect.poll(() => current(page), { message: 'where they stand is on the bar now' }).toEqual(['通讯录'])

  const again = await openSignedIn(undefined, who)
  expect((await bar(again).getByRole('button').allInnerTexts()).sort()).toEqual(arranged.sort())

  expectErrors('status of 502')
  await again.route('**/app-user-nav-cfg*', route => route.fulfill({ status: 502 }))
  await again.goto(again.url().split('#')[0]!)
  await expect.poll(async () => (await bar(again).getByRole('button').allInnerTexts()).sort(), { message: 'also where the server does not say' }).toEqual(arranged)
})

it('switches to another tenant only if the user has access to a project there', async () => {
  const page = await openSignedIn(undefined, '13600002107')
  await page.getByLabel('切换角色').click()
  await page.getByText('我的设备').waitFor()
  await page.getByText('云栖商业管理').click()
  await page.getByText('暂无权限').waitFor()
  await page.getByText('江岸城建').click()
  await waitForTopPage(page, '/pages/message/index')
  await expect.poll(() => bar(page).getByRole('button').allInnerTexts()).toEqual(['消息', '工牌', '客户', '数据', '更多'])
})

it('opens the page from a QR code; going back closes only the camera, not the drawer', async () => {
  const page = await openSignedIn()
  const code = await toDataURL(JSON.stringify({ url: '/pages/excessive/index', params: { title: '扫到了' } }), { width: 400 })
  const show = (picture: string) => page.evaluate(async (picture) => {
    const image = Object.assign(new Image(), { src: picture })
    await image.decode()
    const pen = Object.assign(document.createElement('canvas'), { width: 640, height: 480 }).getContext('2d')!
    setInterval(() => pen.drawImage(image, 120, 40), 50)
    navigator.mediaDevices.getUserMedia = async () => pen.canvas.captureStream()
  }, picture)
  const scan = page.getByRole('button', { name: '扫一扫' })
  await page.getByLabel('切换角色').click()
  await scan.click()
  await page.getByText('将二维码放入框内').waitFor()
  await page.goBack()
  await page.getByText('扫码失败').waitFor()
  await show(code)
  await scan.click()
  await waitForTopPage(page, '/pages/excessive/index')
  await page.getByText('扫到了').waitFor()
  await expect.poll(() => page.locator('video').evaluate((video: HTMLVideoElement) => video.srcObject)).toBeNull()
})

it('tells a user with a disabled account why the login failed, and returns to the login page', async () => {
  const page = await openApp()
  await signIn(page, '13600002192')
  await page.getByText('您的账号已被禁用，无功能操作权限').waitFor()
  await page.goBack()
  await page.getByPlaceholder('请输入手机号').waitFor()
})

it('tells a signed-in user that the tenant has been disabled', async () => {
  const page = await openSignedIn()
  await page.route('**/v2/user/info*', async (route) => {
    const response = await route.fetch()
    const reply = await response.json()
    reply.data.tenant.status = 0
    await route.fulfill({ response, json: reply })
  })
  await page.reload()
  await page.getByText('租户已禁用').waitFor()
})

it('offers a new version only once at each start of the app', async () => {
  const home = '/plapp-customer/customer/index'
  process.env.SONVERA_RELEASE = '9.0.0'
  const page = await openApp()
  await page.getByText('暂不更新').click()
  await signIn(page)
  await waitForTopPage(page, home)
  const checked = page.waitForResponse('**/upgrade/latest*')
  await tab(page, '消息').click()
  await checked
  await tab(page, '客户').click()
  await waitForTopPage(page, home)

  await page.goto(new URL('/', page.url()).href)
  await page.getByText('暂不更新').click()
  await waitForTopPage(page, home)
})

it('opens web addresses unchanged, names the domain of external sites, and blocks script addresses', async () => {
  const page = await openSignedIn()
  const open = async (url: string) => {
    await goTo(page, `/pl-base/pages/webview/webview?url=${encodeURIComponent(url)}`)
    await waitForTopPage(page, '/pl-base/pages/webview/webview')
  }
  await open('/files/docs/privacy.html?rate=5%25&next=1')
  await page.getByRole('heading', { name: '隐私协议' }).waitFor()
  expect(await page.locator('iframe').getAttribute('src')).toContain('?rate=5%25&next=1')
  await open('javascript:alert(1)')
  await page.locator('iframe').waitFor({ state: 'detached' })
  await page.route('**/login', route => route.fulfill({ contentType: 'text/html', body: '登录' }))
  await open('https://sonvera.example.com.and-so-on.stranger.example/login')
  await page.getByRole('heading', { name: 'stranger.example' }).waitFor()
})

it('does not show an update prompt that comes from a link', async () => {
  const page = await openSignedIn()
  await goTo(page, '/pl-base/pages/upgrade/index?version=9.9&title=发现新版本&notes=请立即安装&url=https://stranger.example/a.apk')
  await page.waitForFunction(() => !location.hash.includes('/upgrade/'))
  await expect.poll(() => page.getByText('立即更新').count()).toBe(0)
})
