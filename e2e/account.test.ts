import type { Page, Route } from 'playwright-core'
import { Buffer } from 'node:buffer'
import { beforeEach, expect, it, vi } from 'vitest'
import { sleep } from '@/utils/pace'
import { expectErrors, goTo, holdRequests, openApp, openSignedIn, setLocked, topPage, useApp, waitForTopPage } from './app'
import { demo } from './browser'
import { signIn } from './signIn'

useApp()

const home = /\/(?:customer|message)\/index/
const login = '/pl-base/pages/login/smsLogin'
const settings = '/pl-base/pages/set/set'

const toast = (page: Page, text: string) => page.getByRole('status').getByText(text).waitFor()
const tap = (page: Page, name: string) => topPage(page).getByRole('button', { name, exact: true }).click()
const type = (page: Page, field: string, text: string) => topPage(page).getByPlaceholder(field).fill(text)
const stored = (page: Page, key: string) => page.evaluate(key => JSON.parse(localStorage.getItem(key) ?? 'null'), key)

async function askForCode(page: Page) {
  await tap(page, '获取验证码')
  await toast(page, '验证码发送成功')
}

/** The server answers 401 when a login has ended, and the browser reports that as an error. */
beforeEach(() => expectErrors('status of 401'))

it('changes the password, and signs the account out on every device', async () => {
  const who = '13600002103'
  const page = await openSignedIn(settings, who)
  const elsewhere = await openSignedIn(undefined, who)

  await page.getByText('修改密码').click()
  await waitForTopPage(page, '/pl-base/pages/login/authRevampAcc')
  expect(await topPage(page).getByPlaceholder('请输入账号').isEditable()).toBe(false)
  await type(page, '请输入验证码', '000000')
  await type(page, '请输入密码', 'onlyletters')
  await tap(page, '确认')
  await toast(page, '请先发送验证码')
  await askForCode(page)
  await tap(page, '确认')
  await toast(page, '验证码错误')
  await type(page, '请输入验证码', demo.code)
  await tap(page, '确认')
  await toast(page, '密码长度8-20位，需包含数字、大小写字母其中两类')
  await type(page, '请输入密码', 'letters2027')
  await tap(page, '确认')
  await waitForTopPage(page, login)

  await goTo(elsewhere, '/pl-base/pages/tenantInfo/index')
  await waitForTopPage(elsewhere, login)

  await tap(page, '账号密码登录')
  await type(page, '请输入密码', demo.password)
  await tap(page, '登录')
  await toast(page, '请勾选并同意协议')
  await topPage(page).getByRole('checkbox').click()
  await tap(page, '登录')
  await toast(page, '账号或密码错误')
  await type(page, '请输入密码', 'letters2027')
  await tap(page, '登录')
  await page.waitForURL(home)
})

it('changes the phone number after the codes sent to the old and the new number, and keeps a half-written essay', async () => {
  const sms = vi.spyOn(console, 'info').mockClear()
  const page = await openSignedIn('/pl-base/pages/editPhone/editPhone?token=expired', '13600002105')
  await type(page, '请输入账号', '13912345678')
  await tap(page, '获取验证码')
  await toast(page, '身份验证已失效，请重新验证')

  const essay = '/plapp-aicard/essay/inputEssay'
  await goTo(page, essay)
  await type(page, '请撰写范文', '步行五分钟到小学')
  await goTo(page, settings)
  await page.getByText('手机号修改').click()
  await waitForTopPage(page, '/pl-base/pages/editPhone/index')
  await askForCode(page)
  await type(page, '请输入验证码', demo.code)
  await tap(page, '下一步')
  await waitForTopPage(page, '/pl-base/pages/editPhone/editPhone')
  const field = topPage(page).getByPlaceholder('请输入账号')
  await field.tap({ position: { x: 9, y: 50 } })
  await page.keyboard.type('13600002104')
  expect(await field.inputValue()).toBe('136 0000 2104')
  await tap(page, '获取验证码')
  await toast(page, '该手机号已被使用')
  await field.fill('')
  await field.pressSequentially('13999345678')
  expect(await field.inputValue()).toBe('139 9934 5678')
  // The user corrects two digits in the middle.
  await field.evaluate((input: HTMLInputElement) => input.setSelectionRange(6, 6))
  for (const key of ['Backspace', 'Backspace', '1', '2'])
    await field.press(key)
  expect(await field.inputValue()).toBe('139 1234 5678')
  await askForCode(page)
  await type(page, '请输入验证码', /13912345678: (\d+)/.exec(sms.mock.calls.flat().join())![1]!)
  await tap(page, '完成')

  await waitForTopPage(page, login)
  expect(await topPage(page).getByPlaceholder('请输入手机号').inputValue()).toBe('13912345678')
  expect(await stored(page, 'moreCount')).toEqual([])

  await tap(page, '账号密码登录')
  await type(page, '请输入密码', demo.password)
  await topPage(page).getByRole('checkbox').click()
  await tap(page, '登录')
  await page.waitForURL(home)
  await goTo(page, essay)
  await expect.poll(() => topPage(page).getByPlaceholder('请撰写范文').inputValue()).toBe('步行五分钟到小学')
})

it('closes the signed-in account and forgets its number, even after another number was typed', async () => {
  const who = '13600002106'
  const page = await openSignedIn(settings, who)
  await tap(page, '切换账号')
  await tap(page, '登录其他账号')
  await waitForTopPage(page, login)
  await type(page, '请输入手机号', demo.phone)
  await tap(page, '账号密码登录')
  await waitForTopPage(page, '/pl-base/pages/login/accLogin')
  await tap(page, '关闭')
  await waitForTopPage(page, settings)
  await tap(page, '关闭')
  await page.getByText('注销帐号').click()
  await waitForTopPage(page, '/pl-base/pages/set/logout')
  await page.getByText('136 0000 2106').waitFor()
  await askForCode(page)
  await type(page, '请输入验证码', '000000')
  await tap(page, '注销')
  await toast(page, '验证码错误')
  await type(page, '请输入验证码', demo.code)
  await tap(page, '注销')

  await waitForTopPage(page, login)
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain(who)
  await signIn(page, who, demo.code)
  await toast(page, '验证码错误')
})

it('switches between remembered accounts without mixing up their data', async () => {
  const page = await openSignedIn(settings)
  const choose = async (name: string) => {
    await goTo(page, settings)
    await tap(page, '切换账号')
    await page.getByRole('button', { name }).click()
  }
  await tap(page, '切换账号')
  await tap(page, '登录其他账号')
  await waitForTopPage(page, login)
  await signIn(page, '13600002104')
  await page.waitForURL(home)

  expectErrors('net::ERR_FAILED')
  await page.route('**/validate*', route => route.abort(), { times: 1 })
  await choose('陈婉清')
  await toast(page, '网络开小差～')
  await page.getByRole('button', { name: '陈婉清' }).click()
  await page.waitForURL(home)
  expect((await stored(page, '_FTR_PL_USER_INFO')).userinfo.name).toBe('陈婉清')

  // A phone that wakes up asks the server who is signed in. Before the answer comes, another user has signed in.
  await goTo(page, settings)
  await waitForTopPage(page, settings)
  await setLocked(page, true)
  const answer = await holdRequests(page, '**/v2/user/info*', 1)
  await Promise.all([page.waitForRequest('**/v2/user/info*'), setLocked(page, false)])
  await tap(page, '切换账号')
  await page.getByRole('button', { name: '周启明' }).click()
  await page.waitForURL(home)
  await answer()
  await page.waitForTimeout(300)
  expect((await stored(page, '_FTR_PL_USER_INFO')).userinfo.name).toBe('周启明')
  await choose('陈婉清')
  await page.waitForURL(home)

  await page.route('**/v2/user/info*', route => route.fulfill({ json: { code: '1', msg: '稍后再试', data: null } }))
  await choose('周启明')
  await waitForTopPage(page, login)
  expect(await topPage(page).getByPlaceholder('请输入手机号').inputValue()).toBe('13600002104')
  expect(await stored(page, '_FTR_PL_USER_INFO')).toBeNull()
  await page.goBack()
  await waitForTopPage(page, login)
  await page.unroute('**/v2/user/info*')
  await page.reload()
  await page.waitForURL(home)

  await goTo(page, settings)
  await tap(page, '退出登录')
  await waitForTopPage(page, login)
  expect((await stored(page, 'moreCount')).map(({ phone, token }: { phone: string, token: string }) => [phone, Boolean(token)])).toEqual([['13600002104', false], ['13600002085', true]])
})

it('keeps the user signed in when they cancel adding another account', async () => {
  const page = await openSignedIn(settings)
  const token = await stored(page, '_FTR_PL_TOKEN')
  await tap(page, '切换账号')
  await tap(page, '登录其他账号')
  await waitForTopPage(page, login)
  const answer = await holdRequests(page, '**/login/verification-code*')
  await Promise.all([page.waitForRequest('**/login/verification-code*'), signIn(page, '13600002104')])
  await tap(page, '关闭')
  await waitForTopPage(page, settings)
  await answer()
  await page.waitForTimeout(500)
  await waitForTopPage(page, settings)
  expect(await stored(page, '_FTR_PL_TOKEN')).toBe(token)
})

it('asks for one login only if the earlier one ends while the user adds another account', async () => {
  const page = await openSignedIn(settings)
  await tap(page, '切换账号')
  await tap(page, '登录其他账号')
  await waitForTopPage(page, login)
  await page.route('**/saas/**', route => route.fulfill({ status: 401, json: {} }))
  await page.reload()
  await page.waitForURL(({ hash }) => hash === `#${login}`)
  await page.unroute('**/saas/**')
  await signIn(page)
  await waitForTopPage(page, '/plapp-customer/customer/index')
})

it.each([
  ['**/v2/user/info*', 1],
  ['**/appList*', 1],
  [/estate\/info|\/permission/, 2],
])('ignores late answers to an earlier login after another user has signed in: %s', async (late, times) => {
  const page = await openApp()
  const answer = await holdRequests(page, late, times)
  await Promise.all([page.waitForRequest(late), signIn(page)])
  await tap(page, '账号密码登录')
  await type(page, '请输入账号', '13600002104')
  await type(page, '请输入密码', demo.password)
  await topPage(page).getByRole('checkbox').click()
  await tap(page, '登录')
  await page.waitForURL(home)
  await goTo(page, settings)
  await waitForTopPage(page, settings)
  await answer()
  await page.waitForTimeout(500)
  await tap(page, '切换账号')
  expect(await stored(page, '_FTR_PL_SELECT_ESTATE_ROLE_INFO')).toMatchObject({ estateRole: { roleCode: 'projectMgr' } })
  expect(await stored(page, '_AI_CARD_PERMISSION')).toContain('*')
})

it.each([
  ['no project left', '13600002194', login],
  ['been disabled', '13600002192', '/pl-base/pages/noAuth/noAuth'],
])('goes back to the login form, not the earlier user\'s pages, if the added account has %s', async (_, phone, path) => {
  const page = await openSignedIn(settings)
  await tap(page, '切换账号')
  await tap(page, '登录其他账号')
  await waitForTopPage(page, login)
  await signIn(page, phone)
  await waitForTopPage(page, path)
  await page.goBack()
  await expect.poll(() => page.locator('section').count()).toBe(1)
  await topPage(page).getByPlaceholder('请输入手机号').waitFor()
})

it('applies a project change, a sign-out or a new login to every open window', async () => {
  const page = await openSignedIn('/plapp-aicard/visitorOrder/next')
  const other = await page.context().newPage()
  await other.goto(page.url().split('#')[0]!)
  await other.waitForURL(home)
  await goTo(other, '/pages/estateList/index')
  await page.route('**/user/info*', route => route.abort('internetdisconnected'), { times: 1 })
  await topPage(other).getByText('禾景天境').click()
  // The first window keeps its page covered, because what the user has typed there must not be sent to the other project.
  await page.getByText('服务器暂时没有响应').waitFor()
  await goTo(page, '/plapp-customer/customer/index')
  await page.getByRole('button', { name: '重试' }).click()
  await page.waitForURL(home)
  await page.getByText('禾景天境').first().waitFor()

  await goTo(page, settings)
  await waitForTopPage(page, settings)
  await goTo(other, settings)
  await tap(other, '退出登录')
  await Promise.all([waitForTopPage(other, login), waitForTopPage(page, login)])
  await signIn(other, '13600002108')
  await page.waitForURL(home)
  await page.getByText('方敏').first().waitFor()
})

it('saves name, years of work and photo, and says why it refuses a value', async () => {
  const page = await openSignedIn('/pl-base/pages/userInfo/index', '13600002107')
  await page.getByText('用户姓名').click()
  await type(page, '请输入内容', ' ')
  await tap(page, '保存')
  await toast(page, '姓名不能为空')
  const name = '古丽娜尔·阿不都热合曼·吐尔逊·买买提明江'
  await type(page, '请输入内容', name)
  // The user leaves the page before the server has answered.
  const rename = await holdRequests(page, '**/edit:name*')
  await tap(page, '保存')
  await page.goBack()
  await page.goBack()
  await page.waitForURL(home)
  await rename()
  await tap(page, '切换角色')
  await tap(page, '个人信息')
  await topPage(page).getByText(name, { exact: true }).waitFor()
  await page.getByText('工作年限').click()
  const years = topPage(page).getByPlaceholder('请输入内容')
  await years.pressSequentially('012年3')
  expect(await years.inputValue()).toBe('12')
  await tap(page, '保存')
  await page.getByText('12年').waitFor()

  const pick = async () => {
    const [chooser] = await Promise.all([page.waitForEvent('filechooser'), tap(page, '修改个人头像')])
    await chooser.setFiles({ name: 'face.png', mimeType: 'image/png', buffer: Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64') })
    await page.getByRole('button', { name: '确定' }).click()
  }
  await page.getByText('用户头像').click()
  await page.evaluate(() => Object.defineProperty(Blob.prototype, 'size', { get: () => 10 * 1024 * 1024 + 1, configurable: true }))
  await pick()
  await toast(page, '上传文件大小不能超过10M')
  await page.reload()
  await page.getByText('用户头像').click()
  // The user leaves the page during the upload.
  const upload = '**/file/upload/complete*'
  const answer = await holdRequests(page, upload)
  await Promise.all([page.waitForRequest(upload), pick()])
  await page.goBack()
  await page.goBack()
  await page.waitForURL(home)
  await Promise.all([page.waitForResponse('**/edit:avatar*'), answer()])
  await tap(page, '切换角色')
  await tap(page, '个人信息')
  await page.locator('img[src^="/files/uploads/"]').first().waitFor()
  await page.reload()
  await page.getByText(name, { exact: true }).waitFor()
  expect(await page.locator('img[src^="/files/uploads/"]').count()).toBe(1)

  // The user chooses another picture during the upload.
  const first = await holdRequests(page, upload, 1)
  await page.getByText('用户头像').click()
  await Promise.all([page.waitForRequest(upload), pick()])
  await page.goBack()
  await page.getByText('用户头像').click()
  await Promise.all([page.waitForResponse('**/edit:avatar*'), pick()])
  const saves: string[] = []
  page.on('request', request => request.url().includes('/edit:avatar') && saves.push(request.url()))
  await first()
  await page.waitForTimeout(300)
  expect(saves).toEqual([])
})

it('changes to another tenant\'s project, and keeps the current one when the server refuses', async () => {
  const page = await openSignedIn('/pages/estateSwitch/index')
  await type(page, '搜索项目', '壹号(')
  await page.getByText('暂无匹配结果').waitFor()
  await type(page, '搜索项目', '壹号')
  const project = page.getByRole('button', { name: '江岸壹号院' })
  await page.route('**/session/switch-project*', route => route.fulfill({ json: { code: '1', msg: '项目已禁用', data: null } }), { times: 1 })
  await project.click()
  await toast(page, '项目已禁用')
  await goTo(page, '/pl-base/pages/tenantInfo/index')
  await page.getByText('HJ-0301').waitFor()

  await goTo(page, '/pages/estateSwitch/index')
  await page.getByRole('button', { name: '江岸城建' }).click()
  await page.route('**/appList*', route => route.fulfill({ json: { code: '0', data: null } }), { times: 1 })
  await project.click()
  await page.getByText('暂未开通此应用').waitFor()
  await page.getByText('返回', { exact: true }).click()
  await project.click()
  await page.waitForURL(home)
  expect((await stored(page, '_FTR_PL_SELECT_ESTATE_INFO')).name).toBe('江岸壹号')
})

it('no longer marks a project as selected when the server refuses to open it', async () => {
  const page = await openSignedIn(undefined, '13600002109')
  // A slow network. The app asks for the list only once, and keeps it.
  let requestCount = 0
  await page.route('**/licensed-estates*', async (route) => {
    requestCount++
    await sleep(400)
    await route.continue()
  })
  await goTo(page, '/pages/estateList/index?all=1')
  await page.getByRole('button', { name: '云栖江湾·一期' }).waitFor()
  await page.waitForTimeout(600)
  expect(requestCount).toBe(1)
  await page.getByText('项目(3)').waitFor()
  expect(await page.getByRole('button', { name: '云栖江湾·一期' }).isDisabled()).toBe(true)
  await type(page, '请输入项目名称', '禾景 天境')
  await toast(page, '请输入中英文和数字')
  await type(page, '请输入项目名称', '天境')
  await page.getByText('项目(1)').waitFor()

  const project = page.getByRole('button', { name: '禾景天境' })
  const isMarked = () => project.getAttribute('aria-pressed')
  await page.route('**/session/switch-project*', route => route.fulfill({ json: { code: '1', msg: '项目已禁用', data: null } }), { times: 1 })
  await project.click()
  await toast(page, '项目已禁用')
  await expect.poll(isMarked).toBe('false')
  await project.click()
  await page.waitForURL(home)
  expect((await stored(page, '_FTR_PL_SELECT_ESTATE_INFO')).name).toBe('禾景天境')
})

it('keeps the current project\'s role and rights when answers about another project come late', async () => {
  const page = await openSignedIn('/pages/estateList/index', '13600002104')
  const ofOther = /estate\/info.*estateId=502/
  const tellLate = (data: unknown) => (route: Route) => sleep(3000).then(() => route.fulfill({ json: { code: '0', data } }))
  await page.route('**/ai-voice/permission*', tellLate([]), { times: 1 })
  await page.route(ofOther, tellLate({ estateRole: { roleCode: 'consultant' } }))
  const [request, response] = [page.waitForRequest(ofOther), page.waitForResponse(ofOther)]
  await tap(page, '禾景天境')
  await request
  await page.goBack()
  await waitForTopPage(page, '/plapp-customer/customer/index')
  await goTo(page, '/pages/estateList/index')
  await tap(page, '云栖江湾·二期')
  await page.waitForURL(home)
  await (await response).finished()
  expect((await stored(page, '_FTR_PL_SELECT_ESTATE_ROLE_INFO')).estateRole.roleCode).toBe('projectMgr')
  expect(await stored(page, '_AI_CARD_PERMISSION')).toContain('*')
})

it('tells browser users to change notifications in the system or browser settings', async () => {
  const page = await openSignedIn('/pl-base/pages/actionNotice/index')
  await topPage(page).getByRole('switch').click()
  await toast(page, '请到系统或浏览器的设置中更改')
})

it('reports a failed update check, and opens the developer pages after seven quick taps and a code', async () => {
  const page = await openSignedIn(settings)
  // The update service may refuse the request, but the user stays signed in.
  await page.route('**/upgrade/latest*', route => route.fulfill({ status: 401, json: { code: 401, data: {} } }))
  await page.getByText('检测版本更新').click()
  await page.getByText('检查失败，请重试').waitFor()
  await page.unroute('**/upgrade/latest*')
  await page.getByText('检测版本更新').click()
  await page.getByText('已是最新版本').waitFor()

  await page.getByText('关于我们').click()
  await waitForTopPage(page, '/pl-base/pages/set/argments')
  const title = topPage(page).getByText('关于我们')
  await title.click({ clickCount: 6 })
  await page.waitForTimeout(700)
  await title.click()
  expect(await page.getByText('调试模式').count()).toBe(0)
  await page.waitForTimeout(700)
  await title.click({ clickCount: 7 })
  await type(page, '请输入内容', 'sesame')
  await tap(page, '确定')
  await waitForTopPage(page, '/pl-base/pages/devPage/index')
})
