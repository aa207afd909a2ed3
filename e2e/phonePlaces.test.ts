// A notice can lead users into another project. Their own work is still where they left it, in the project where it was begun.
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { assessmentsIn } from '../server/assessment/assessments'
import { button, expectErrors, fillOrder, goTo, holdRequests, openSignedIn, topPage, useApp, waitForTopPage } from './app'
import { installFakePhone, tapNotice } from './fakePhone'

useApp(async context => void await context.addInitScript(installFakePhone, 'android' as const))

const notice = '/pages/excessive/index'
const elsewhere = { path: notice, tenantId: 302, estateId: 504 }
const project = (page: Page) => page.evaluate(() => JSON.parse(localStorage._FTR_PL_SELECT_ESTATE_INFO).id)
const backPress = (page: Page) => page.evaluate(() => fakePhone.fire('App', 'backButton'))

/** Chooses a project of another company among all that the user has. */
async function enterOther(page: Page): Promise<void> {
  await Promise.all([page.waitForResponse('**/by-user-id*searchKey=%*'), page.getByPlaceholder('搜索项目').fill('壹号')])
  await page.getByRole('button', { name: '江岸壹号院' }).click()
}

it('creates a half-filled order in its original project, even after notifications have opened other projects', async () => {
  const page = await openSignedIn('/plapp-aicard/visitorOrder/next')
  await fillOrder(page, '半填客户')
  await page.evaluate(() => fakePhone.fire('App', 'appUrlOpen', { url: 'sonvera://ftrRecordDetail?from=third&oppId=11005' }))
  await waitForTopPage(page, '/plapp-aicard/resouce/detail')
  await backPress(page)
  await waitForTopPage(page, '/plapp-aicard/visitorOrder/create')
  await Promise.all([tapNotice(page, elsewhere), tapNotice(page, elsewhere)])
  await waitForTopPage(page, notice)
  expect(await project(page)).toBe('504')
  await tapNotice(page, { ...elsewhere, tenantId: '301', estateId: '501', p: { title: '第二条' } })
  await page.getByText('第二条').waitFor()

  // The user presses again while the server is still changing the project for the first press.
  const follow = await holdRequests(page, '**/session/switch-tenant*', 1)
  await Promise.all([page.waitForRequest('**/session/switch-tenant*'), backPress(page)])
  await backPress(page)
  await follow()
  await waitForTopPage(page, '/plapp-aicard/visitorOrder/create')
  expect(await page.getByPlaceholder('请输入客户姓名').inputValue()).toBe('半填客户')
  await button(page, '创建').click()
  await waitForTopPage(page, '/plapp-aicard/visitorDetail/customer')
  expect(await project(page)).toBe('501')
  await goTo(page, '/plapp-customer/customer/index')
  await page.getByText('半填客户').first().waitFor()
})

it('creates an order in its original project, even if the user changes the project meanwhile', async () => {
  const page = await openSignedIn('/plapp-aicard/visitorOrder/next')
  await fillOrder(page, '在途客户', '13911114444')
  const order = await holdRequests(page, '**/app/visit?*', 1)
  await Promise.all([page.waitForRequest('**/app/visit?*'), button(page, '创建').click()])
  await goTo(page, '/pages/estateSwitch/index')
  await enterOther(page)
  await order()
  await waitForTopPage(page, '/pages/message/index')
  expect(await project(page)).toBe('504')
  await goTo(page, '/pages/estateSwitch/index')
  await page.getByRole('button', { name: '云栖江湾' }).click()
  await page.getByText('在途客户').first().waitFor()
})

it('opens a newly created order only after the user has closed the notification above it', async () => {
  const page = await openSignedIn('/plapp-aicard/visitorOrder/next')
  await fillOrder(page, '新建客户', '13911113333')
  const answer = await holdRequests(page, '**/app/visit?*')
  await Promise.all([page.waitForRequest('**/app/visit?*'), button(page, '创建').click()])
  await tapNotice(page, { path: notice })
  await waitForTopPage(page, notice)
  await answer()
  await page.waitForTimeout(500)
  await waitForTopPage(page, notice)
  await backPress(page)
  await waitForTopPage(page, '/plapp-aicard/visitorDetail/customer')
})

it('saves the draft of a table in another project, even if the user leaves at once', async () => {
  const { id } = assessmentsIn('501').find(({ customer, status }) => status === 0 && customer.consultantId === '101')!
  const page = await openSignedIn()
  await waitForTopPage(page, '/plapp-customer/customer/index')
  await goTo(page, '/pages/estateSwitch/index')
  await enterOther(page)
  await waitForTopPage(page, '/pages/message/index')
  await tapNotice(page, { path: '/plapp-beta/collect-cus-info/index', tenantId: '301', estateId: '501', p: { eventRecordId: id } })
  await page.locator('section').getByRole('button', { name: '付款方式' }).click()
  await page.locator('article:not([inert])').getByRole('button', { name: '组合贷款' }).click()
  await page.route('**/draftTable*', route => route.fulfill({ json: { code: '1', data: null } }), { times: 1 })
  await Promise.all([page.waitForResponse('**/draftTable*'), button(page, '关闭').click()])
  await backPress(page)
  await button(page, '取消').click()
  const draft = page.waitForResponse('**/draftTable*')
  await backPress(page)
  expect(await (await draft).json()).toMatchObject({ code: '0' })
  await waitForTopPage(page, '/pages/message/index')
  expect(await project(page)).toBe('504')
})

it('keeps the answers with which the user has submitted a table from a notification, above the same table', async () => {
  const { id } = assessmentsIn('501').findLast(({ customer, status }) => status === 0 && customer.consultantId === '101')!
  const path = '/plapp-beta/collect-cus-info/index'
  const page = await openSignedIn(`${path}?eventRecordId=${id}`)
  async function answer(option: string) {
    await topPage(page).locator('section').getByRole('button', { name: '楼层偏好' }).click()
    await topPage(page).locator('article:not([inert])').getByRole('button', { name: option }).click()
  }
  await answer('高楼层')
  await tapNotice(page, { path, p: { eventRecordId: id } })
  await expect.poll(() => page.locator(`[data-path="${path}"]`).count()).toBe(2)
  await answer('低楼层')
  await button(page, '提交').click()
  await button(page, '完成').click()
  await button(page, '已提交/暂不可提交').waitFor()
  await page.getByRole('button', { name: /^楼层偏好.*低楼层/ }).waitFor()
})

it('opens a home page in the project of the notification, then returns to the previous project', async () => {
  const page = await openSignedIn()
  const bar = topPage(page).locator('nav').last()
  const menus = await bar.textContent()
  await page.getByText(/^1\d{2}\*{4}\d{4}$/).first().waitFor()
  const change = await holdRequests(page, '**/session/switch-tenant*', 1)
  await Promise.all([page.waitForRequest('**/session/switch-tenant*'), tapNotice(page, { ...elsewhere, path: '/pages/addressBook/index' })])
  // This tab would still belong to the previous project.
  await bar.getByText('数据').click({ force: true })
  await change()
  await waitForTopPage(page, '/pages/addressBook/index')
  expect(await project(page)).toBe('504')
  expect(await topPage(page).locator('[aria-current=true]').allInnerTexts(), 'it is not on the bar').toEqual([])
  await backPress(page)
  await waitForTopPage(page, '/plapp-customer/customer/index')
  expect(await project(page)).toBe('501')
  expect(await bar.textContent()).toBe(menus)
})

it('keeps the project when a notification is for another user or names a missing page', async () => {
  const page = await openSignedIn()
  await tapNotice(page, { ...elsewhere, checkLocalPhone: '13600002104' })
  await tapNotice(page, { ...elsewhere, path: '/pages/gone' })
  await tapNotice(page, { path: notice, p: { title: '新的提醒' }, checkLocalPhone: 13600002085 })
  await page.getByText('新的提醒').waitFor()
  expect(await project(page)).toBe('501')
})

it('follows a notification for the user\'s new phone number before the next login', async () => {
  const page = await openSignedIn()
  await page.route('**/user/info*', async (route) => {
    const { data, ...envelope } = await (await route.fetch()).json()
    await route.fulfill({ json: { ...envelope, data: { ...data, userinfo: { ...data.userinfo, phone: '13911112222' } } } })
  })
  await page.reload()
  await waitForTopPage(page, '/plapp-customer/customer/index')
  await tapNotice(page, { path: notice, checkLocalPhone: '13911112222' })
  await waitForTopPage(page, notice)
})

it('returns to the previous project if the user goes back during a project change', async () => {
  const page = await openSignedIn()
  const list = '/pages/estateSwitch/index'
  // The user goes back while the app changes the project, while it reads the project's applications, and while it reads the user's tab bar.
  for (const step of ['**/session/switch-project*', '**/504/appList*', '**/app-user-nav-cfg*']) {
    await page.evaluate(url => (globalThis as any).ftr.action.actionToPage({ url }), list)
    const move = await holdRequests(page, step, 1)
    await Promise.all([page.waitForRequest(step), enterOther(page)])
    await backPress(page)
    const returned = page.waitForResponse(async response => response.url().includes('/switch-project') && (await response.json()).data.id === '501')
    await Promise.all([move(), returned])
    await waitForTopPage(page, '/pages/message/index')
    expect(await project(page)).toBe('501')
  }

  // The same must happen if the user goes back while the server is still changing the project back.
  await page.evaluate(url => (globalThis as any).ftr.action.actionToPage({ url }), list)
  await waitForTopPage(page, list)
  await tapNotice(page, elsewhere)
  await waitForTopPage(page, notice)
  const follow = await holdRequests(page, '**/session/switch-tenant*', 1)
  await Promise.all([page.waitForRequest('**/session/switch-tenant*'), backPress(page)])
  await tapNotice(page, elsewhere)
  await page.waitForTimeout(3500)
  await backPress(page)
  await waitForTopPage(page, '/pages/message/index')
  await follow()
  await page.waitForTimeout(1000)
  await waitForTopPage(page, '/pages/message/index')
  expect(await project(page)).toBe('501')
})

it('returns to the previous project if the user goes back from a reloaded project list', async () => {
  const page = await openSignedIn()
  await page.evaluate(url => (globalThis as any).ftr.action.actionToPage({ url }), '/pages/estateSwitch/index')
  await waitForTopPage(page, '/pages/estateSwitch/index')
  await page.reload()
  const move = await holdRequests(page, '**/session/switch-project*', 1)
  await Promise.all([page.waitForRequest('**/session/switch-project*'), enterOther(page)])
  await backPress(page)
  const returned = page.waitForResponse(async response => response.url().includes('/switch-project') && (await response.json()).data.id === '501')
  await Promise.all([move(), returned])
  expect(await project(page)).toBe('501')
})

it('opens another project if the user goes back to one that has been disabled', async () => {
  const page = await openSignedIn()
  await tapNotice(page, elsewhere)
  await waitForTopPage(page, notice)
  await page.route('**/session/switch-project*', (route) => {
    const isClosed = route.request().postDataJSON().projectId === '501'
    return isClosed ? route.fulfill({ json: { code: '1', msg: '项目已禁用', data: null } }) : route.continue()
  })
  await backPress(page)
  await page.getByText('禾景天境').first().waitFor()
  expect(await project(page)).toBe('502')
})

it('switches the server back to the previous project after the network failed during a change of company', async () => {
  const page = await openSignedIn()
  // Waits for the home page, so that its code is loaded before the network fails.
  await waitForTopPage(page, '/plapp-customer/customer/index')
  await goTo(page, '/pages/estateSwitch/index')
  // At this moment, the server has already changed the company, but not the project.
  await page.route('**/session/switch-project*', async (route) => {
    await page.context().setOffline(true)
    await route.abort('internetdisconnected')
  }, { times: 1 })
  await Promise.all([page.getByRole('status').getByText('网络开小差').waitFor(), enterOther(page)])
  await page.waitForTimeout(500)
  await page.context().setOffline(false)

  const returned = page.waitForResponse('**/session/switch-project*')
  await backPress(page)
  expect(await (await returned).json()).toMatchObject({ data: { id: '501' } })
  await waitForTopPage(page, '/plapp-customer/customer/index')
  await page.getByText('方静姝').first().waitFor()
  expect(await project(page)).toBe('501')
})

it('switches the server back to the previous project if the app reloads during a project change', async () => {
  const page = await openSignedIn()
  await page.evaluate(url => (globalThis as any).ftr.action.actionToPage({ url }), '/pages/estateSwitch/index')
  // The server changes the project, but its answer is lost.
  const entered = new Promise<void>(resolve => page.route('**/session/switch-project*', route => route.fetch().then(() => resolve()), { times: 1 }))
  await page.getByRole('button', { name: '禾景天境' }).click()
  await entered
  const returned = page.waitForResponse('**/session/switch-project*')
  await page.reload()
  expect(await (await returned).json()).toMatchObject({ data: { id: '501' } })
})

it('stays in the previous project if the home page of the new one cannot be loaded', async () => {
  const page = await openSignedIn()
  await waitForTopPage(page, '/plapp-customer/customer/index')
  await goTo(page, '/pages/estateSwitch/index')
  await waitForTopPage(page, '/pages/estateSwitch/index')
  expectErrors('/assets/message-')
  await page.route('**/assets/message-*', route => route.abort('internetdisconnected'))
  const returned = page.waitForResponse(async response => response.url().includes('/switch-project') && (await response.json()).data.id === '501')
  await Promise.all([returned, enterOther(page)])
  expect(await project(page)).toBe('501')
})

it('opens a notification above the new home page if it is tapped during a project change', async () => {
  const page = await openSignedIn()
  await waitForTopPage(page, '/plapp-customer/customer/index')
  await goTo(page, '/pages/estateSwitch/index')
  await waitForTopPage(page, '/pages/estateSwitch/index')
  const code = await holdRequests(page, '**/assets/message-*')
  await Promise.all([page.waitForRequest('**/assets/message-*'), enterOther(page)])
  await tapNotice(page, { ...elsewhere, tenantId: 301, estateId: 502 })
  await page.waitForTimeout(1000)
  await code()
  await waitForTopPage(page, notice)
  expect(await project(page)).toBe('502')
  await backPress(page)
  await waitForTopPage(page, '/pages/message/index')
  expect(await project(page)).toBe('504')
})
