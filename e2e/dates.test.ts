import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { shiftClock } from '../tools/clock'
import { button, confirmSheet, holdRequests, openApp, openSignedIn, useApp, waitForTopPage } from './app'

useApp()

it('lets the user choose a custom period', async () => {
  const page = await openApp('gallery.html')
  await page.clock.setFixedTime('2024-05-15T10:00:00+08:00')
  await page.getByText('DatePresetBar').tap()
  await page.getByText('自定义').tap()
  const day = (date: string) => page.getByRole('button', { name: date })
  const confirm = page.getByText('确认', { exact: true })

  await day('2024-05-10').tap()
  await confirm.tap()
  await page.getByText('请选择结束时间').waitFor()
  expect(await day('2024-05-16').isDisabled()).toBe(true)

  await day('2024-05-08').tap()
  await day('2024-05-12').tap()
  await day('2024-05-08').getByText('开始').waitFor()
  await confirm.tap()
  await page.getByText('自定义 2024-05-08 00:00:00 - 2024-05-12 23:59:59').waitFor()

  await button(page, '自定义').tap()
  for (const _ of ['first', 'last'])
    await day('2024-05-09').tap()
  await confirm.tap()
  await page.getByText('自定义 2024-05-09 00:00:00 - 2024-05-09 23:59:59').waitFor()
})

it('opens the month picker at the chosen month each time', async () => {
  const page = await openApp('gallery.html')
  await page.getByText('DateSelect').tap()
  await page.getByRole('tab', { name: '月' }).first().tap()
  const sheet = page.getByRole('dialog')
  for (const leave of [() => button(page, '上一年').tap(), () => sheet.getByRole('button', { pressed: true }).waitFor()]) {
    await button(page, '2027年01月').tap()
    await leave()
    await page.mouse.click(9, 9)
    await sheet.waitFor({ state: 'detached' })
  }
  await button(page, '上一月').tap()
  await button(page, '2026年12月').waitFor()
  await button(page, '下一月').tap()
  await button(page, '2027年01月').waitFor()
})

it.each([
  ['/plapp-lumen/index', '**/data/visit?*'],
  ['/plapp-aicard/cockpit/index', '**/visit:statistic*'],
])('updates the period of %s when a new day begins', async (address, figures) => {
  const page = await openSignedIn(address, '13600002104')
  const firstDay = async () => {
    const request = await page.waitForRequest(figures)
    return /startTime\W+([\d-]+)/.exec(request.url() + request.postData())![1]
  }
  await page.clock.install()
  const [before] = await Promise.all([firstDay(), page.reload()])
  const [after] = await Promise.all([firstDay(), page.clock.fastForward('24:00:00')])
  expect(after).not.toBe(before)
})

it('suggests today as the visit date, even if the form was opened yesterday', async () => {
  const page = await openSignedIn('/plapp-aicard/visitorOrder/next')
  await page.evaluate(() => {
    const { now } = Date
    Date.now = () => now() + 86400000
  })
  await button(page, /^到访时间/).click()
  await confirmSheet(page)
  await page.getByText('2027-01-05').waitFor()
})

it('loads the cockpit for yesterday, and reloads its trend with the chosen stage when a new day begins', async () => {
  const page = await openSignedIn('/plapp-aicard/cockpit/index', '13600002104')
  await page.clock.install()
  await page.reload()
  await Promise.all([page.waitForRequest('**/visit:statistic*timeType=yestoday*'), button(page, '昨日').click()])
  const title = page.getByRole('heading', { name: '到访转化' })
  await title.scrollIntoViewIfNeeded()
  await page.locator('section[aria-busy]', { has: title }).getByRole('button', { name: '来访阶段' }).click()
  await page.getByText('复访-三次来访', { exact: true }).click()
  await confirmSheet(page)
  // While the first request runs, the app would not send the same request again.
  await page.locator('section[aria-busy=false]', { has: title }).waitFor()
  await Promise.all([page.waitForRequest('**/transform:stat*visitType=second_third*'), page.clock.fastForward('24:00:00')])
})

it('dates a visit order by its own reception, even if the front desk\'s clock is ahead and the consultant already receives another customer', async () => {
  const openConsole = (username: string) => openSignedIn('/plapp-aicard/control/index', username)
  async function press(page: Page, action: '开始接待' | '结束接待') {
    await page.getByRole('article', { name: '韩立新' }).getByRole('button', { name: action }).click()
    await page.getByRole('dialog').getByRole('button', { name: action, exact: true }).click()
  }
  const desk = await openConsole('13600002114')
  await desk.evaluate(shiftClock, 30000)
  const answer = await holdRequests(desk, '**/visit/manager/start*')
  await press(desk, '开始接待')
  await button(desk, '操作记录').click()
  await waitForTopPage(desk, '/plapp-aicard/control/record')
  await Promise.all([desk.waitForResponse('**/consultant/status*'), answer()])
  const begun = Date.now()
  const colleague = await openConsole('13600002104')
  await press(colleague, '结束接待')
  await press(colleague, '开始接待')
  await colleague.getByRole('button', { name: '忽略' }).click()
  await Promise.all([desk.waitForResponse('**/consultant/status*'), desk.goBack()])
  await desk.getByRole('button', { name: '前往创建' }).click()
  await waitForTopPage(desk, '/plapp-aicard/visitorOrder/next')
  expect(Number(new URLSearchParams(desk.url().split('?')[1]).get('time'))).toBeLessThan(begun)
})
