import type { Locator, Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { sleep } from '@/utils/pace'
import { customers } from '../server/customers/customers'
import { todosOf } from '../server/customers/customerTodos'
import { recordingIdsBy } from '../server/customers/customerVisits'
import { visits } from '../server/visits/visits'
import { expectErrors, goTo, holdRequests, openSignedIn, takeErrors, topPage, useApp, waitForTopPage } from './app'

useApp()

const book = '/plapp-customer/customer/index'
const detail = '/plapp-customer/detail/index'
const manager = '13600002108'
const scored = customers
  .filter(({ consultantId, valid, zeVovozId }) => consultantId === '101' && valid && zeVovozId)
  .find(customer => recordingIdsBy(customer).length && !todosOf(customer).length)!
const tab = (page: Page, name: string) => topPage(page).getByRole('tab', { name })
const rows = (page: Page) => topPage(page).getByRole('article')
const code = '**/assets/*.js'

async function openBook(): Promise<Page> {
  const page = await openSignedIn(book, manager)
  await rows(page).first().waitFor()
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  return page
}

/** Pages whose code isn't loaded yet only open when the returned function is called. */
async function holdCode(page: Page): Promise<() => Promise<void>> {
  await page.waitForLoadState('networkidle')
  return holdRequests(page, code)
}

async function offerVersion(page: Page, again = true): Promise<void> {
  await page.route('**/upgrade/latest*', route => route.fulfill({ json: { code: 0, data: { version: '99.0.0' } } }))
  const offered = page.waitForResponse('**/upgrade/latest*')
  await page.evaluate(again => void (globalThis as any).ftr.updateAppUtils.checkAppUpdate(again), again)
  await (await offered).finished()
}

/** Taps twice at the same point, whatever is there at the second tap. */
async function tapTwice(target: Locator): Promise<void> {
  await target.click({ trial: true })
  const { x, y, width, height } = (await target.boundingBox())!
  for (const wait of [150, 600]) {
    await target.page().mouse.click(x + width / 2, y + height / 2)
    await target.page().waitForTimeout(wait)
  }
}

it('lets the user leave a page that is still loading, and removes its spinner', async () => {
  const page = await openBook()
  const answer = await holdRequests(page, '**/customer/customer/detail/*')

  for (const leave of [() => page.getByLabel('返回').click(), () => page.goBack()]) {
    await rows(page).first().click()
    await waitForTopPage(page, detail)
    await page.getByRole('progressbar').waitFor()
    await leave()
    await waitForTopPage(page, book)
    expect(await page.getByRole('progressbar').count()).toBe(0)
    await tab(page, '提醒').click()
    await tab(page, '全部').click()
    await rows(page).first().waitFor()
  }
  answer()
})

it('lets screen readers read only the top page while two pages are visible', async () => {
  const page = await openBook()
  await rows(page).first().click()
  await page.locator(`[data-path="${detail}"]`).waitFor()
  expect(await page.getByRole('tab', { name: '提醒' }).count()).toBe(0)
})

it('opens only the customer tapped last when the page loads slowly', async () => {
  const page = await openBook()
  const arrive = await holdCode(page)
  await rows(page).nth(0).click()
  await page.goBack()
  await rows(page).nth(1).click()
  await rows(page).nth(2).click()
  const name = (await rows(page).nth(2).locator('.text-16.font-semibold').first().textContent())!.trim()
  await arrive()
  await waitForTopPage(page, detail)
  await topPage(page).getByText(name).first().waitFor()
  expect(await page.locator(`[data-path="${detail}"]`).count()).toBe(1)
})

it('hides the spinner of a cancelled page, and shows no error if its loading fails', async () => {
  const page = await openBook()
  await page.waitForLoadState('networkidle')
  const spinner = page.getByRole('progressbar')
  const menu = (name: string) => page.locator('nav').last().getByRole('button', { name })
  expectErrors('net::ERR_FAILED', 'Failed to fetch dynamically imported module')
  let fail = () => {}
  const failed = new Promise<void>(resolve => fail = resolve)
  await page.route('**/assets/*.js', route => failed.then(() => route.abort()))

  for (const target of [rows(page).first(), menu('消息'), menu('工牌')]) {
    await target.click()
    await spinner.waitFor()
    await page.goBack()
    await spinner.waitFor({ state: 'detached' })
  }
  // A user who taps the current tab while another one loads stays on the current one.
  await menu('消息').click()
  await spinner.waitFor()
  await menu('客户').click()
  await spinner.waitFor({ state: 'detached' })
  expect(await menu('客户').getAttribute('aria-current')).toBe('true')
  await tab(page, '提醒').click()
  fail()
  await page.waitForTimeout(500)
  expect(await page.getByRole('status').count()).toBe(0)
  await waitForTopPage(page, book)
})

it('opens the tapped customer even if the update prompt appears meanwhile', async () => {
  const page = await openBook()
  const arrive = await holdCode(page)
  await rows(page).first().click()
  await offerVersion(page)
  await arrive()
  await page.getByText('暂不更新').click()
  await waitForTopPage(page, detail)
})

it('shows the update prompt even if the user opens another page before it loads', async () => {
  const page = await openBook()
  const arrive = await holdCode(page)
  await Promise.all([page.waitForRequest(code), offerVersion(page, false)])
  await page.locator('nav').last().getByRole('button', { name: '消息' }).click()
  await arrive()
  await page.getByText('暂不更新').click()
  await waitForTopPage(page, '/pages/message/index')
})

it('stays in the app when back is pressed twice at once', async () => {
  const page = await openBook()
  await rows(page).first().click()
  await waitForTopPage(page, detail)
  // The browser then cancels all requests that still run, also those for code.
  expectErrors('Failed to fetch dynamically imported module')
  await page.evaluate(() => {
    history.back()
    history.back()
  })
  await waitForTopPage(page, book)
})

it('does not open a recording if the user goes back before the answer', async () => {
  const page = await openSignedIn(`${detail}?id=${scored.id}`, manager)
  await page.getByRole('button', { name: '知道了' }).click()
  const answer = await holdRequests(page, '**/user-authority*')
  await page.getByRole('button', { name: /^查看(?:录音|音视频)$/ }).first().click()
  await page.goBack()
  await waitForTopPage(page, book)
  await answer()
  await page.waitForTimeout(500)
  expect(await topPage(page).getAttribute('data-path')).toBe(book)
})

it('ignores a second tap while the right to edit a customer is being checked', async () => {
  const page = await openSignedIn(`${detail}?id=${scored.id}`, manager)
  await page.getByRole('button', { name: '知道了' }).click()
  const [first, second] = ['购房目的', '意向户型'].map(name => topPage(page).getByRole('button', { name: new RegExp(`^${name}`) }))
  await second!.scrollIntoViewIfNeeded()
  const { x, y } = (await second!.boundingBox())!
  const answer = await holdRequests(page, '**/user-authority*')
  await first!.click()
  await page.mouse.click(x + 9, y + 9)
  await answer()
  await page.getByRole('dialog', { name: '购房目的' }).waitFor()
})

it('does not close or cover another page when an answer arrives after the user went back', async () => {
  const page = await openSignedIn('/plapp-resources/resources/index')
  /** Starts something that the server answers late, and goes back before the answer. */
  async function leaveDuring(request: string, ask: () => Promise<void>, home: string) {
    const answer = await holdRequests(page, request, 1)
    await Promise.all([page.waitForRequest(request), ask()])
    await page.goBack()
    await waitForTopPage(page, home)
    await answer()
    await page.waitForTimeout(500)
    await waitForTopPage(page, home)
    expect(await page.getByRole('dialog').count()).toBe(0)
  }

  await page.getByRole('button', { name: '项目知识库' }).click()
  await page.getByRole('button', { name: '项目介绍' }).click()
  await leaveDuring('**/files/preview/*', () => page.getByRole('button', { name: '区位交通图' }).click(), '/plapp-resources/resources/index')

  const visit = '/plapp-aicard/visitorDetail/customer'
  const { id } = visits.find(({ estateId, userId, special, recordingIds }) => estateId === '501' && userId === '101' && !special && recordingIds.length)!
  await goTo(page, `${visit}?id=${id}`)
  await waitForTopPage(page, visit)
  await topPage(page).getByRole('button', { name: '添加', exact: true }).click()
  await waitForTopPage(page, '/plapp-aicard/visitorDetail/recording')
  await topPage(page).getByRole('checkbox').first().click()
  await leaveDuring('**/visit/unbind-audios*', () => topPage(page).getByRole('button', { name: '保存' }).click(), visit)
})

it('ignores the second of two quick taps that open or close a page', async () => {
  const page = await openBook()
  await tapTwice(rows(page).first())
  await waitForTopPage(page, detail)
  expect(await page.locator(`[data-path="${detail}"]`).count()).toBe(1)

  await goTo(page, book)
  await waitForTopPage(page, book)
  await topPage(page).getByRole('button', { name: '临时分组' }).click()
  await waitForTopPage(page, '/plapp-customer/edit/tempGroup')
  const guide = page.getByRole('dialog', { name: /设置|最近/ })
  await guide.click()
  await guide.click()
  await topPage(page).getByRole('button', { name: '意向户型' }).click()
  await page.getByRole('dialog', { name: '批量选择' }).click()
  await topPage(page).getByRole('checkbox', { name: '四房' }).click()
  await topPage(page).getByRole('button', { name: '确认' }).click()
  // A tab of the home page lies at the same place: the second tap must not open it.
  await tapTwice(topPage(page).getByRole('button', { name: '完成' }))
  await waitForTopPage(page, book)
})

it('keeps a sheet open when the button that opens it is tapped twice', async () => {
  const page = await openSignedIn('/plapp-aicard/control/index', '13600002114')
  await tapTwice(page.getByRole('button', { name: '开始接待' }).first())
  await page.getByRole('dialog', { name: '开始接待' }).waitFor()

  const settled = customers.find(customer => customer.consultantId === '101' && customer.valid && !todosOf(customer).length)!
  const other = await openSignedIn(`${detail}?id=${settled.id}`, manager)
  await other.getByRole('button', { name: '知道了' }).click()
  await tapTwice(other.getByRole('button', { name: '更换头像' }))
  await other.getByRole('dialog', { name: '头像' }).waitFor()
})

it('chooses the tapped option of a wheel, even if a second tap hits the option that has moved there', async () => {
  const page = await openSignedIn('/plapp-aicard/visitorOrder/next')
  const stage = topPage(page).getByRole('button', { name: '到访阶段' })
  await stage.click()
  await tapTwice(page.getByRole('button', { name: '复访' }))
  await page.getByRole('button', { name: '确定' }).click()
  await stage.getByText('复访').waitFor()
})

it('lets the user scroll right after a tap', async () => {
  const page = await openSignedIn('/plapp-aicard/cockpit/index', '13600002104')
  const view = topPage(page).getByRole('button', { name: '员工', exact: true }).first()
  const top = async () => (await view.boundingBox())!.y
  await view.click()
  const start = await top()
  for (let turn = 0; turn < 2; turn++) {
    await page.mouse.wheel(0, 100)
    await page.waitForTimeout(100)
  }
  await expect.poll(top).toBe(start - 200)
})

it('keeps the focus in a field that was opened by a double tap', async () => {
  const page = await openSignedIn('/plapp-aicard/visitorOrder/next')
  const phone = topPage(page).getByRole('button', { name: '手机号' })
  await tapTwice(phone)
  await page.keyboard.type('13900001234')
  await page.getByRole('button', { name: '确定' }).click()
  await phone.getByText('13900001234').waitFor()
})

it('sends one request for a double tap, and another for a later tap', async () => {
  const page = await openSignedIn(`${detail}?id=${scored.id}`, manager)
  await page.getByRole('button', { name: '知道了' }).click()
  await page.getByRole('button', { name: '更多操作' }).click()
  await tapTwice(page.getByRole('button', { name: '关注客户' }))
  await page.locator('li .tabler-icon-star-filled').waitFor()
  await page.goBack()
  await page.getByRole('button', { name: 'AI评定' }).click()

  const sent: unknown[] = []
  await page.route('**/visit-score/card/reset*', async (route) => {
    sent.push(route.request().postDataJSON().score)
    await sleep(400)
    await route.continue()
  })
  for (let time = 0; time < 2; time++) {
    await page.getByLabel('人工校准').fill('77')
    await tapTwice(page.getByRole('button', { name: '确认' }))
    await tapTwice(page.getByRole('button', { name: '重置' }))
  }
  await page.getByLabel('人工校准').waitFor()
  expect(sent).toEqual(['77', undefined, '77', undefined])
})

it('shows an error only for the part or page that cannot be drawn', async () => {
  const page = await openBook()
  await page.route('**/customer/customer/list?*', route => route.fulfill({ json: { code: '0', data: { content: [null] } } }))
  await tab(page, '关注').click()
  const again = topPage(page).getByRole('button', { name: '点击重试' })
  await again.waitFor()

  const devices = '/plapp-aicard/aiCard/devices'
  await page.route('**/device/**', route => route.fulfill({ json: { code: '0', data: [null] } }))
  await goTo(page, devices)
  await waitForTopPage(page, devices)
  await topPage(page).getByText('加载失败').waitFor()
  await page.unrouteAll()
  await again.click()
  await topPage(page).getByRole('heading', { name: '我的设备' }).waitFor()
  await expect.poll(() => again.count()).toBe(0)
  await page.getByLabel('返回').click()
  await rows(page).first().waitFor()
  expect(takeErrors()).not.toEqual([])
})
