import type { Page } from 'playwright-core'
import { beforeEach, expect, it } from 'vitest'
import { assessmentsIn } from '../server/assessment/assessments'
import { meetingsOn, visitToDiscuss } from '../server/assessment/meetings'
import { button, expectErrors, fillOrder, goTo, holdRequests, openApp, openSignedIn, useApp, waitForTopPage } from './app'
import { installFakePhone, notificationOf, tapNotice } from './fakePhone'
import { signIn } from './signIn'

let platform: 'android' | 'ios'
beforeEach(() => void (platform = 'android'))
useApp(async context => void await context.addInitScript(installFakePhone, platform))

const login = '/pl-base/pages/login/smsLogin'
const customers = '/plapp-customer/customer/index'
const badge = '/plapp-aicard/aiCard/cardList'
const notice = '/pages/excessive/index'

const toCheck = assessmentsIn('501').find(({ customer, status }) => status === 0 && customer.consultantId === '101')!

const calls = (page: Page, call: string) => page.evaluate(call => fakePhone.calls.filter(made => made === call).length, call)
/** The server's answer to the report that a recording has been uploaded. */
const arrival = (page: Page) => page.waitForResponse('**/audio/app/upload*', { timeout: 30000 })

async function startRecording(page: Page, isFirst = true): Promise<void> {
  await page.getByText('手机录音').click()
  await page.getByLabel('开始录音').click()
  if (isFirst) {
    await page.getByText('将获取录制音频权限，用于手机录制您的谈话声音功能').waitFor()
    await page.evaluate(() => fakePhone.decide('granted'))
  }
  await page.getByText('正在录音').waitFor()
}

it('hides the splash screen, signed in or not, even if the server does not answer', async () => {
  const page = await openApp()
  // After a slow start, the app hides it a second time.
  const isHidden = async () => await calls(page, 'SplashScreen.hide') > 0
  await page.getByPlaceholder('请输入手机号').waitFor()
  await expect.poll(isHidden).toBe(true)
  await signIn(page)
  await waitForTopPage(page, customers)
  await page.goto(page.url().split('#')[0]!)
  await waitForTopPage(page, customers)
  await expect.poll(isHidden).toBe(true)

  await page.route('**/user/info*', () => {})
  await page.reload()
  await expect.poll(isHidden, { timeout: 6000 }).toBe(true)
})

it('reports nothing until the first user has agreed to the privacy policy and signed in', async () => {
  const page = await openApp()
  const reports: string[] = []
  page.on('request', request => request.url().endsWith('/report') && reports.push(request.url()))
  await page.getByText('隐私协议').waitFor()
  await page.waitForTimeout(1500)
  expect(reports).toEqual([])
  await signIn(page)
  await expect.poll(() => reports).not.toEqual([])
})

it.each([
  ['keeps the user signed in when a locked iPhone reloads the page', 'lock', customers],
  ['asks for a sign-in on a new iPhone that was set up from the old one', 'moveToNewPhone', login],
] as const)('%s', async (_, happen, firstPage) => {
  platform = 'ios'
  const page = await openApp()
  await signIn(page)
  await waitForTopPage(page, customers)
  await page.evaluate(happen => fakePhone[happen](), happen)
  await page.reload()
  await waitForTopPage(page, firstPage)
})

it('closes a sheet, then its page, then the app after three quick presses of the back key', async () => {
  const page = await openSignedIn('/pl-base/pages/set/set')
  await page.getByRole('button', { name: '切换账号' }).click()
  await page.getByRole('dialog').waitFor()
  await page.evaluate(() => [1, 2, 3].forEach(() => fakePhone.fire('App', 'backButton')))
  await waitForTopPage(page, customers)
  await expect.poll(() => calls(page, 'App.minimizeApp')).toBe(1)
})

it('continues a recording when the app restarts, and uploads it over an unstable connection', async () => {
  const page = await openSignedIn(badge)
  await startRecording(page)
  expect(await calls(page, 'ForegroundService.startForegroundService')).toBe(1)
  await page.evaluate(() => fakePhone.fire('App', 'backButton'))
  await page.getByText(/^手机录音中/).waitFor()

  await page.goto(page.url().split('#')[0]!)
  await waitForTopPage(page, customers)
  await page.getByText(/^手机录音中 00:00:\d\d$/).click()
  await page.evaluate(() => fakePhone.partsToLose = 3)
  await Promise.all([arrival(page), page.getByLabel('结束录音').click()])
  expect(await page.evaluate(() => fakePhone.partsToLose)).toBe(0)

  await goTo(page, '/plapp-aicard/resouce/index')
  await page.locator('article').filter({ hasText: '15分07秒' }).getByRole('heading').click()
  const [sound] = await Promise.all([page.waitForResponse('**/files/uploads/**'), page.getByRole('button', { name: '播放', exact: true }).click()])
  expect(sound.headers()['content-range']).toMatch(/\/1632960$/)
  await page.getByRole('button', { name: '暂停', exact: true }).waitFor()
  await page.getByRole('button', { name: '前进15秒' }).click()
  await expect.poll(() => page.evaluate(() => fakePhone.lockScreenPosition)).toBeGreaterThan(14)
})

it('uploads a recording that ended when the app was swiped away, and reports an incomplete file', async () => {
  const page = await openSignedIn(badge)
  const swipeAway = async () => {
    await page.evaluate(() => fakePhone.swipeAway())
    await page.goto(page.url().split('#')[0]!)
  }
  await startRecording(page)
  // Holds back this request: the toast after its answer would replace the one that the test waits for.
  const arrive = await holdRequests(page, '**/audio/app/upload*')
  await swipeAway()
  await page.getByText('手机录音已自动结束，将自动上传').waitFor()
  await arrive()
  await waitForTopPage(page, customers)
  await goTo(page, '/plapp-aicard/resouce/index')
  await page.locator('article').filter({ hasText: '9分04秒' }).waitFor()

  await goTo(page, badge)
  await startRecording(page, false)
  await page.route('**/files/speech.mp3*', route => route.fulfill({ body: 'cut off' }), { times: 1 })
  await swipeAway()
  await page.getByText('手机录音已中断，未能保存').waitFor()
})

it('offers a retry when the connection breaks while a visit is loading', async () => {
  const { visit } = assessmentsIn('501')[0]!
  const page = await openSignedIn('', '13600002104')
  expectErrors('net::ERR_FAILED')
  await page.route(`**/app/visit/${visit.id}?*`, route => route.abort(), { times: 1 })
  await goTo(page, `/plapp-aicard/visitorDetail/customer?id=${visit.id}`)
  await page.getByText('加载失败，点击重试').click()
  await page.getByText('来访基本信息').waitFor()
})

it('creates a visit order on an iPhone', async () => {
  platform = 'ios'
  const page = await openSignedIn('/plapp-aicard/visitorOrder/next')
  await fillOrder(page, '高先生')
  await button(page, '创建').click()
  await waitForTopPage(page, '/plapp-aicard/visitorDetail/customer')
})

it('lets the user return to a meeting that is still being recorded after a restart', async () => {
  const { id } = assessmentsIn('501').find(({ customer, visit }) => visit === visitToDiscuss(customer) && !meetingsOn(customer).length)!
  const history = `/plapp-beta/customerTrimDetails/index?eventRecordId=${id}`
  const page = await openSignedIn(history, '13600002104')
  const meet = () => page.getByRole('button', { name: '语音盘客' }).click()
  await meet()
  await page.getByText('将获取录制音频权限').waitFor()
  await page.evaluate(() => fakePhone.decide('granted'))
  await page.getByLabel('正在录音').waitFor()
  await tapNotice(page, { path: '/plapp-beta/customerTrimDetails/index', p: { eventRecordId: id } })
  await meet()
  await page.getByText('请关闭当前手机录音后进行盘客').waitFor()

  await page.goto(page.url().split('#')[0]!)
  await page.getByText('盘客录音仍在进行，请返回盘客继续').waitFor()
  await waitForTopPage(page, customers)
  await goTo(page, history)
  await meet()
  await page.getByLabel('正在录音').waitFor()

  await page.goto(page.url().split('#')[0]!)
  await page.getByText('盘客录音仍在进行，请返回盘客继续').waitFor()
  await waitForTopPage(page, customers)
  await goTo(page, '/pl-base/pages/set/set')
  await page.getByText('退出登录').click()
  await waitForTopPage(page, login)
  expect(await calls(page, 'CapacitorAudioRecorder.stopRecording')).toBe(1)
})

it('returns to the open meeting, instead of beginning another one, if a notification has opened the customer above it', async () => {
  const [path, meeting] = ['/plapp-beta/customerTrimDetails/index', '/plapp-beta/guest-reception-sop/index']
  const { id } = assessmentsIn('501').find(({ customer }) => !meetingsOn(customer).length && visitToDiscuss(customer))!
  const page = await openSignedIn(`${path}?eventRecordId=${id}`, '13600002104')
  await button(page, '盘客').click()
  await waitForTopPage(page, meeting)
  await tapNotice(page, { path, p: { eventRecordId: id } })
  await waitForTopPage(page, path)
  await button(page, '盘客').click()
  await waitForTopPage(page, meeting)
  expect(await page.locator(`[data-path="${meeting}"]`).count()).toBe(1)
})

it('uploads a recording only for the user who started it, and keeps it if the upload fails', async () => {
  const page = await openSignedIn(badge)
  await startRecording(page)
  await page.getByLabel('收起').click()
  expectErrors('status of 401')
  await page.route('**/saas/v2/user/info*', route => route.fulfill({ status: 401, json: {} }), { times: 1 })
  await page.evaluate(() => {
    fakePhone.fire('App', 'appStateChange', { isActive: false })
    fakePhone.fire('App', 'appStateChange', { isActive: true })
  })
  await waitForTopPage(page, login)
  await page.getByText(/^手机录音中 .*（陈婉清）$/).waitFor()

  await signIn(page, '13600002104')
  await page.getByText(/^手机录音中/).click()
  await page.getByLabel('结束录音').click()
  await page.getByText('录音已保存，陈婉清登录后上传').waitFor()

  await goTo(page, '/pl-base/pages/set/set')
  await page.getByText('退出登录').click()
  await waitForTopPage(page, login)
  await page.route('**/file/upload:pre*', route => route.fulfill({ json: { code: '1', msg: '稍后再试', data: null } }), { times: 1 })
  await signIn(page)
  await page.getByText('1段录音未上传').click()
  await Promise.all([arrival(page), page.getByText('重新上传').click()])

  await goTo(page, badge)
  await startRecording(page, false)
  const arrived = arrival(page)
  const send = await holdRequests(page, '**/file/upload:pre*', 1)
  await goTo(page, '/pl-base/pages/set/set')
  const question = page.getByText('上传完成后将自动退出登录')
  await button(page, '退出登录').click()
  await question.waitFor()
  await page.evaluate(() => fakePhone.fire('App', 'backButton'))
  await button(page, '退出登录').click()
  await question.waitFor()
  await send()
  expect(await (await arrived).json()).toMatchObject({ code: '0' })
  await waitForTopPage(page, login)
})

/** Starts the app as if the user had tapped a notice. */
async function startWith(page: Page, tapped: object): Promise<void> {
  await page.evaluate(tapped => void (sessionStorage.pushNotificationActionPerformed = JSON.stringify(tapped)), tapped)
  await page.goto(page.url().split('#')[0]!)
}

it('opens the page of a notification, also when it starts the app, but not without project access', async () => {
  const page = await openSignedIn()
  const target = { path: notice, p: { title: '新的提醒' }, action: 'request' }
  await tapNotice(page, target)
  await waitForTopPage(page, notice)
  await page.getByText('新的提醒').waitFor()

  // The offer of a new version covers the page that the notice opens, but does not replace it.
  const update = { version: '9.0.0', title: '发现新版本', notes: '', url: '', is_silently: false }
  await page.route('**/upgrade/latest*', route => route.fulfill({ json: { code: '0', data: update } }), { times: 1 })
  const tapped = notificationOf(target)
  const startAnew = () => startWith(page, tapped)
  await page.route('**/saas/v2/user/info*', route => route.abort('internetdisconnected'), { times: 1 })
  await startAnew()
  await page.getByText('服务器暂时没有响应').waitFor()
  // Android has ended the app in the meantime.
  await startAnew()
  await page.getByText('暂不更新').click()
  await waitForTopPage(page, notice)

  await page.evaluate(() => fakePhone.fire('App', 'backButton'))
  await waitForTopPage(page, '/pages/message/index')
  await tapNotice(page, { path: notice, tenantId: '302', estateId: '999' })
  await page.getByText('没有进入该项目的权限').waitFor()
  await page.getByRole('navigation').getByText('客户').click()
  await waitForTopPage(page, customers)
  await page.locator('[data-path="/plapp-customer/customer/index"]').getByText(/^1\d{2}\*{4}\d{4}$/).first().waitFor()

  // Android starts an ended app with the same notice again, however many others the user has tapped since.
  for (const _ of ['first', 'second']) {
    for (let tapped = 0; tapped < 60; tapped++)
      await tapNotice(page, { path: notice, checkLocalPhone: 'of a colleague' })
    await startAnew()
    await waitForTopPage(page, customers)
    await page.waitForLoadState('networkidle')
    await waitForTopPage(page, customers)
  }
})

it('opens a link only once, even if an iPhone delivers it again after a reload', async () => {
  platform = 'ios'
  const page = await openSignedIn()
  const follow = async () => {
    await page.evaluate(() => fakePhone.fire('App', 'appUrlOpen', { url: 'sonvera://ftrRecordDetail?from=third&oppId=11005' }))
    await waitForTopPage(page, '/plapp-aicard/resouce/detail')
    await page.evaluate(() => fakePhone.fire('App', 'backButton'))
    await waitForTopPage(page, customers)
  }
  await follow()
  await page.reload()
  await waitForTopPage(page, customers)
  await page.waitForTimeout(1000)
  await waitForTopPage(page, customers)
  await follow()
})

it.each([
  ['opens the page of a notification after the user signs in again', undefined, notice],
  ['does not show another user the page of a notification', '13600002104', '/pages/message/index'],
  ['does not show another user the page of a notification that started the app', '13600002104', '/pages/message/index', true],
])('%s, if the login has expired', async (_, phone, path, starts = false) => {
  const page = await openSignedIn()
  expectErrors('status of 401')
  await page.route('**/saas/v2/user/info*', route => route.fulfill({ status: 401, json: {} }), { times: 1 })
  const target = { path: notice, p: { title: '新的提醒' } }
  if (starts) {
    await startWith(page, notificationOf(target))
  }
  else {
    await page.evaluate(() => fakePhone.fire('App', 'appStateChange', { isActive: false }))
    await tapNotice(page, target)
    await page.evaluate(() => fakePhone.fire('App', 'appStateChange', { isActive: true }))
  }
  await waitForTopPage(page, login)
  await signIn(page, phone)
  await waitForTopPage(page, path)
  await page.waitForLoadState('networkidle')
  await waitForTopPage(page, path)
})

it('explains why it needs the camera, and links to the settings once the user has refused', async () => {
  const page = await openSignedIn()
  await page.getByLabel('切换角色').click()
  const scan = page.getByLabel('扫一扫')
  const reason = page.getByText('相机权限使用说明')
  await scan.dblclick({ delay: 60 })
  await reason.waitFor()
  await page.evaluate(() => fakePhone.decide('denied'))
  await reason.waitFor({ state: 'detached' })
  expect(await calls(page, 'Camera.requestPermissions')).toBe(1)
  await scan.click()
  await page.getByText('开启相机权限后，才能扫描分享出去的二维码，打开页面的功能').waitFor()
  await page.getByText('去设置').click()
  await expect.poll(() => page.evaluate(() => fakePhone.calls.some(call => call.startsWith('NativeSettings')))).toBe(true)
  expect(await calls(page, 'CapacitorBarcodeScanner.scanBarcode')).toBe(0)

  // After a restart, the system refuses before the app can explain what the camera is for.
  await page.reload()
  await page.getByLabel('切换角色').click()
  await scan.click()
  await page.getByText('去设置').click()
  expect(await reason.count()).toBe(0)
})

it('pauses a recording during a call, resumes it afterwards, and reports a recorder that fails', async () => {
  platform = 'ios'
  const page = await openSignedIn(badge)
  await startRecording(page)
  await page.evaluate(() => fakePhone.ring())
  await page.getByText('录音已暂停').waitFor()
  expect(await page.getByText('正在录音').count()).toBe(0)
  const time = page.getByText(/^00:00:\d\d$/)
  const paused = await time.textContent()
  await page.waitForTimeout(1200)
  expect(await time.textContent()).toBe(paused)
  await page.evaluate(() => fakePhone.decline())
  await page.getByText('正在录音').waitFor()
  expect(await calls(page, 'CapacitorAudioRecorder.resumeRecording')).toBe(1)

  await page.route('**/audio/app/upload*', route => route.fulfill({ json: { code: '1' } }), { times: 1 })
  await page.evaluate(() => fakePhone.fire('CapacitorAudioRecorder', 'recordingError'))
  await page.getByRole('dialog').getByText('录音已自动结束').waitFor()
  await page.getByText('知道了').click()
  await page.getByText('1段录音未上传').click()
  await page.getByText('录音已保存在手机中').waitFor()
  await Promise.all([arrival(page), page.getByText('重新上传').click()])
  await startRecording(page, false)
  await page.evaluate(() => fakePhone.failRecorder())
  await page.getByRole('dialog').getByText('录音未能保存').waitFor()
})

it('reports an error when a full phone cannot store a document or a photo', async () => {
  const page = await openSignedIn('/plapp-customer/detail/export?tavoId=11005')
  await page.getByLabel('打印').click()
  await page.getByText('导出失败').waitFor()

  await goTo(page, '/pl-base/pages/userInfo/index')
  await page.getByText('用户头像').click()
  await page.getByText('修改个人头像').click()
  await page.getByText('拍照').click()
  await page.getByText('将获取相机权限').waitFor()
  await page.evaluate(() => fakePhone.decide('granted'))
  await page.getByText('无法打开这张图片').waitFor()
})

it('sends the smaller copy of a photo that the web view cannot read', async () => {
  const page = await openSignedIn('/pages/messageChat/index?type=GROUP&chatId=701')
  await page.getByLabel('图片', { exact: true }).click()
  await page.getByText('从相册选择').click()
  await page.getByText('权限').first().waitFor()
  await page.evaluate(() => fakePhone.decide('granted'))
  await expect.poll(() => page.getByLabel('查看图片').last().locator('img').evaluate((picture: HTMLImageElement) => picture.naturalWidth)).toBe(300)
})

it.each([['微信好友', 'CapacitorWechat.share'], ['其他App', 'Share.share']])('shares a text with %s', async (way, call) => {
  const page = await openApp('gallery.html#/AssessmentParts')
  await button(page, way).dblclick({ delay: 60 })
  await expect.poll(() => calls(page, call)).toBe(1)
})

it('opens the chat with an expert once for a double tap, although its address comes late', async () => {
  const page = await openSignedIn('/plapp-lumen/index')
  const answer = await holdRequests(page, '**/card/wechat/url*')
  await page.getByText(/^月报/).click()
  await button(page, '专家解读报告').dblclick({ delay: 60 })
  await answer()
  await expect.poll(() => calls(page, 'Browser.open')).toBe(1)
})

it('plays and pauses a recording with the buttons on the lock screen of an iPhone', async () => {
  platform = 'ios'
  const page = await openSignedIn('/plapp-aicard/resouce/index')
  await page.locator('article').first().getByRole('heading').click()
  const play = page.getByRole('button', { name: '播放', exact: true })
  await play.click()
  await expect.poll(() => calls(page, 'MediaSession.setActionHandler')).toBe(4)
  await page.evaluate(() => fakePhone.fire('MediaSession', 'actionHandler', { action: 'pause' }))
  await play.waitFor()
  await page.evaluate(() => fakePhone.fire('MediaSession', 'actionHandler', { action: 'play' }))
  await play.waitFor({ state: 'detached' })

  // After the page has closed, these buttons play nothing.
  await page.evaluate(() => fakePhone.fire('App', 'backButton'))
  await page.locator('[data-path="/plapp-aicard/resouce/detail"]').waitFor({ state: 'detached' })
  expect(await page.evaluate(() => {
    let isPlayed = false
    HTMLMediaElement.prototype.play = async () => void (isPlayed = true)
    fakePhone.fire('MediaSession', 'actionHandler', { action: 'play' })
    return isPlayed
  })).toBe(false)
})

it.each(['android', 'ios'] as const)('explains and requests the notification permission only once on %s, then links to the settings', async (system) => {
  platform = system
  const page = await openSignedIn('/pages/message/index')
  await page.getByText('将获取通知权限，用于').waitFor()
  await page.evaluate(() => fakePhone.decide('denied'))
  await page.getByText('将获取通知权限，用于').waitFor({ state: 'detached' })
  await page.getByText('去设置').click()
  await expect.poll(() => page.evaluate(() => fakePhone.calls.filter(call => call.startsWith('NativeSettings')).length)).toBe(1)
  expect(await calls(page, 'LocalNotifications.requestPermissions')).toBe(1)
  // After the refusal, the app doesn't set the number at its icon: an iPhone would ask the user for that, too.
  if (system === 'ios')
    expect(await calls(page, 'Badge.set')).toBe(0)
})

it('leaves no half-written message in a chat after the user has sent it from a second page of this chat, opened by a notification', async () => {
  const page = await openSignedIn('/pages/messageChat/index?type=C2C&chatId=im-104')
  const field = page.getByLabel('消息', { exact: true }).last()
  await field.fill('三点')
  await tapNotice(page, { path: '/pages/messageChat/index', p: { type: 'C2C', chatId: 'im-104' } })
  await expect.poll(() => page.locator('[data-path="/pages/messageChat/index"]').count()).toBe(2)
  expect(await field.inputValue()).toBe('三点')
  await field.fill('三点见')
  await field.press('Enter')
  await page.evaluate(() => fakePhone.fire('App', 'backButton'))
  await expect.poll(() => page.locator('[data-path="/pages/messageChat/index"]').count()).toBe(1)
  expect(await field.inputValue()).toBe('')
})

it.each<[string, string, Record<string, string>, string]>([
  ['essay', '/plapp-aicard/essay/inputEssay', {}, '请撰写范文'],
  ['description', '/plapp-beta/dizev/index', { messageId: toCheck.id }, '客户白描'],
])('keeps the %s that the user has continued on a second page, opened by a notification', async (_, path, p, label) => {
  const page = await openSignedIn(`${path}?${new URLSearchParams(p)}`)
  const field = page.locator('[data-path]:not([inert])').getByLabel(label, { exact: true }).first()
  const countPages = () => page.locator(`[data-path="${path}"]`).count()
  await field.fill('步行五分钟')
  await tapNotice(page, { path, p })
  await expect.poll(countPages).toBe(2)
  await field.fill('步行五分钟到小学')
  await page.evaluate(() => fakePhone.fire('App', 'backButton'))
  if (path.includes('essay'))
    await button(page, '确认').click()
  await expect.poll(countPages).toBe(1)
  expect(await field.inputValue()).toBe('步行五分钟到小学')
})

it('keeps the chat field directly above the keyboard on Android', async () => {
  const page = await openSignedIn('/pages/messageChat/index?type=C2C&chatId=im-104')
  const field = page.getByLabel('消息', { exact: true })
  await field.click()
  await page.setViewportSize({ width: 375, height: 512 })
  await page.evaluate(() => fakePhone.fire('Keyboard', 'keyboardWillShow', { keyboardHeight: 300 }))
  expect((await field.boundingBox())!.y).toBeGreaterThan(400)
})

it('closes a page with a swipe from the edge, unless the page forbids it', async () => {
  platform = 'ios'
  const page = await openSignedIn('/pages/workbench/index')
  const browser = await page.context().newCDPSession(page)
  const swipe = async (from: number) => {
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) => browser.send('Input.dispatchTouchEvent', { type, touchPoints: x === undefined ? [] : [{ x, y: 400 }] })
    await touch('touchStart', from)
    await touch('touchMove', from + 60)
    await touch('touchMove', from + 160)
    await touch('touchEnd')
  }
  const open = (path: string) => page.evaluate(path => (globalThis as any).ftr.action.actionToPage({ url: path }), path)
  await open(notice)
  await waitForTopPage(page, notice)
  await swipe(100)
  await page.waitForTimeout(200)
  await waitForTopPage(page, notice)
  await swipe(4)
  await waitForTopPage(page, '/pages/message/index')
  await open('/plapp-customer/edit/index')
  await waitForTopPage(page, '/plapp-customer/edit/index')
  await swipe(4)
  await page.waitForTimeout(200)
  await waitForTopPage(page, '/plapp-customer/edit/index')
})
