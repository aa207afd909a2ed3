import { expect, it } from 'vitest'
import { customerOf } from '../server/customers/customers'
import { dailyReportsOf, isUnsettled } from '../server/reports/dailyReports'
import { managerReport } from '../server/reports/managerReports'
import { holdRequests, openApp, openSignedIn, setLocked, useApp, waitForTopPage } from './app'
import { drag } from './touch'

useApp()

const CHAT = '/pages/messageChat/index?type=C2C&chatId=bot-report'
const DAILY = `/plapp-aicard/dailyReport/index?reportId=${dailyReportsOf('101', '501')[0]!.id}`
const manager = '13600002104'

it('lets a consultant open the daily report from the chat and approve all its visits', async () => {
  const page = await openSignedIn(CHAT)
  await page.getByRole('button', { name: '查看日报' }).last().click()
  await waitForTopPage(page, '/plapp-aicard/dailyReport/index')
  const cards = page.getByRole('article')
  const figure = (text: string) => page.getByText(text, { exact: true }).waitFor()

  await figure('3组')
  const unbound = cards.filter({ hasText: '录音未绑定' }).first()
  const name = (await unbound.locator('.font-semibold').first().textContent())!
  await page.getByRole('button', { name, exact: true }).click()
  await unbound.getByRole('button', { name: '录音未绑定 前往' }).click()
  await page.getByRole('button', { name: '置为特殊来访' }).click()
  await page.getByRole('button', { name: '拿资料' }).click()
  await page.getByRole('button', { name: '提交反馈' }).click()
  await figure('2组')

  const count = await cards.count()
  for (let left = count; left; left--) {
    await page.getByText(`未认可 ${left} 组`).waitFor()
    await page.locator('[aria-pressed]').nth(count - left).click()
    await page.getByText(`${count - left + 1} / ${count}`).waitFor()
    await cards.nth(count - left).getByRole('button', { name: '认可', exact: true }).click()
  }
  await page.getByText('客户全部查看完成').waitFor()
})

it('marks only the second report as read when two are chosen quickly', async () => {
  const page = await openSignedIn(CHAT)
  const opened = page.waitForRequest('**/report/has-read/**')
  await page.getByRole('button', { name: '查看日报' }).last().click()
  await opened
  const read: string[] = []
  page.on('request', request => request.url().includes('/has-read/') && read.push(request.url()))
  const overtaken = await holdRequests(page, '**/report/report-info/**', 1)
  for (const at of [1, 2]) {
    await page.getByRole('button', { name: '近七次完成情况' }).click()
    await page.getByRole('dialog').getByRole('button', { name: /\d+\.\d+/ }).nth(at).click()
  }
  await expect.poll(() => read).toHaveLength(1)
  await overtaken()
  await page.waitForTimeout(300)
  expect(read).toHaveLength(1)
})

it('renders only the visible part of a long transcript, and finds a word far below', async () => {
  const page = await openSignedIn(DAILY)
  await page.route('**/audio/detail/**', async (route) => {
    const answer = await (await route.fetch()).json()
    const [line] = answer.data.transcriptList
    answer.data.transcriptList = Array.from({ length: 3000 }, (_, at) => ({ ...line, text: `第${at}句` }))
    await route.fulfill({ json: answer })
  })
  await page.getByRole('button', { name: '平均话术执行率 前往' }).click()
  await page.getByText('第0句').waitFor()
  await page.getByRole('button', { name: '搜索', exact: true }).click()
  await page.getByPlaceholder('关键词搜索').fill('第2900句')
  await page.keyboard.press('Enter')
  await page.locator('mark').waitFor()
  expect(await page.getByText(/^第\d+句$/).count()).toBeLessThan(100)
  await page.getByRole('button', { name: '回到顶部' }).click()
  await page.getByText('第0句', { exact: true }).waitFor()
})

it('shows all playback speeds when the player is at the bottom of the window', async () => {
  const page = await openSignedIn(DAILY)
  await page.getByRole('button', { name: '平均话术执行率 前往' }).click()
  const speed = page.getByText('倍速')
  await speed.waitFor()
  await page.setViewportSize({ width: 375, height: 600 })
  await speed.evaluate(button => button.scrollIntoView({ block: 'end' }))
  await speed.click()
  const { y, height } = (await page.getByText('2.0x').boundingBox())!
  expect(y + height).toBeLessThan(600)
})

it('scrolls the page and keeps the playback position when a finger swipes up from the player', async () => {
  const page = await openSignedIn(DAILY)
  await page.getByRole('button', { name: '平均话术执行率 前往' }).click()
  const slider = page.getByRole('slider')
  // The page can scroll only when it has the transcript.
  await page.getByText('欢迎来到云栖江湾').first().waitFor()
  const { y } = (await slider.boundingBox())!
  await drag(slider, page.getByText('执行率反馈'))
  expect((await slider.boundingBox())!.y).toBeLessThan(y)
  expect(await slider.inputValue()).toBe('0')
})

it('shows a manager the daily report of a project, and reminds consultants of unfinished visits', async () => {
  const left = dailyReportsOf('107', '502').find(({ visits }) => visits.every(isUnsettled))!
  const page = await openSignedIn(`/plapp-aicard/managePaper/managePaper?reportId=${managerReport('502', left.day).id}`, manager)
  const preferences = page.getByRole('dialog', { name: '推送偏好设置' })
  await preferences.getByRole('button', { name: '取消' }).click()
  await page.getByText(/到访客户[1-9]/).waitFor()
  const section = (name: string) => page.locator('section', { has: page.getByRole('heading', { name }) }).last()
  await section('录音覆盖').getByRole('button', { name: '一键提示' }).click()
  await section('销售顾问管理').locator('div', { hasText: '韩立新' }).getByRole('button', { name: '一键提示' }).click()
  await page.getByText('提示成功').first().waitFor()

  await page.getByRole('button', { name: '设置', exact: true }).click()
  await page.getByRole('button', { name: '推送偏好设置' }).click()
  await preferences.getByRole('button', { name: '录音覆盖' }).click()
  // The user closes the sheet before the server has answered.
  const answer = await holdRequests(page, '**/report/preference-config*')
  await preferences.getByRole('button', { name: '完成' }).click()
  await page.goBack()
  await preferences.waitFor({ state: 'hidden' })
  await answer()
  await page.getByRole('heading', { name: '录音覆盖' }).waitFor({ state: 'detached' })
  await page.getByRole('heading', { name: '来访客户' }).waitFor()

  const consultant = await openSignedIn(CHAT, '13600002107')
  const card = (text: string) => consultant.getByRole('article').filter({ hasText: text })
  await card('简报待处理').getByText('禾景天境').waitFor()
  await card(customerOf(left.visits[0]!.customerId)!.name).getByRole('button', { name: '去绑定' }).click()
  await waitForTopPage(consultant, '/plapp-aicard/visitorDetail/recording')
})

it('shows a manager the weekly report, sends tasks to consultants, and shares a read-only link', async () => {
  const page = await openSignedIn(CHAT, manager)
  await page.getByRole('button', { name: '查看周报' }).last().click()
  await waitForTopPage(page, '/plapp-aicard/weeklyReport/index')
  const preferences = page.getByRole('dialog', { name: '推送偏好设置' })
  await preferences.getByRole('button', { name: '取消' }).click()

  const cards = page.getByRole('article')
  const next = page.getByRole('button', { name: '下一页' })
  // The arrow keys above a phone's keyboard also move the focus to a button on another card. The cards must stay in place.
  await page.locator('button', { hasText: '一键提示' }).last().focus()
  expect(await cards.first().boundingBox()).toMatchObject({ x: 16 })
  const goTo = async (at: number) => {
    while (!await page.getByLabel(`${at}/10`).count())
      await next.click()
  }
  await goTo(2)
  await cards.nth(1).getByRole('button', { name: '一键提醒' }).click()
  await page.getByRole('button', { name: '确认提醒' }).click()
  await page.getByText('提醒成功').waitFor()
  await goTo(5)
  const points = cards.nth(4).getByRole('tablist')
  await drag(points.getByRole('tab').nth(1), points.getByRole('tab').first())
  await expect.poll(() => points.evaluate(strip => strip.scrollLeft)).toBeGreaterThan(0)
  await cards.nth(4).getByRole('button', { name: '全部下发' }).click()
  await page.getByRole('button', { name: '确认下发' }).click()
  await page.getByText('下发成功').waitFor()
  await goTo(10)
  expect(await next.isDisabled()).toBe(true)
  await cards.nth(9).getByRole('button', { name: '一键提示' }).first().click()
  await page.getByText('提示成功').waitFor()
  const previous = page.getByRole('button', { name: '上一页' })
  while (await previous.isEnabled())
    await previous.click()
  await page.getByLabel('1/10').waitFor()

  const consultant = await openSignedIn(CHAT)
  await consultant.getByText('请绑定来访录音').waitFor()
  await consultant.getByText('简报待处理').waitFor()
  await consultant.getByText('话术学习任务').waitFor()
  await consultant.getByRole('button', { name: '去学习' }).click()
  await waitForTopPage(consultant, '/plapp-aicard/essay/essayStudy')

  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.getByRole('button', { name: '设置', exact: true }).click()
  await page.getByRole('button', { name: '复制链接' }).click()
  await page.getByText('复制成功').waitFor()
  // A tap before the saved choice has loaded must not switch off all other sections.
  const chosen = await holdRequests(page, '**/get-preference-config*')
  await page.getByRole('button', { name: '设置', exact: true }).click()
  await page.getByRole('button', { name: '推送偏好设置' }).click()
  await preferences.getByRole('button', { name: '录音覆盖' }).click({ force: true })
  expect(await preferences.getByRole('button', { name: '完成' }).isDisabled()).toBe(true)
  await chosen()
  await expect.poll(() => preferences.locator('[aria-pressed=true]').count()).toBe(5)

  const outsider = await openApp()
  await outsider.goto(await page.evaluate(() => navigator.clipboard.readText()))
  await outsider.getByText('云栖江湾·二期周报').waitFor()
  await outsider.getByText('简报完成情况').waitFor({ state: 'attached' })
  for (const name of ['设置', '一键提醒', '提醒销售顾问绑定录音', '下发学习任务', '一键提示'])
    expect(await outsider.getByRole('button', { name }).count()).toBe(0)
  await outsider.getByRole('article').first().getByText(/\d{3}\*{4}\d{4}/).first().click()
  await waitForTopPage(outsider, '/plapp-aicard/weeklyReport/index')
})

it('keeps a comment on a weekly report until it is submitted, then shows it to managers', async () => {
  const page = await openSignedIn(CHAT, '13600002109')
  await page.getByRole('button', { name: '去解读' }).click()
  await waitForTopPage(page, '/plapp-aicard/weeklyReport/readerIndex')
  await page.getByRole('button', { name: '下一页' }).click()
  const field = page.getByPlaceholder('请输入内容')
  const write = () => page.getByRole('button', { name: '报告解读' }).click()
  const remark = '覆盖率下降，请跟进'
  await write()
  await page.locator('textarea:focus').waitFor()
  await field.fill('还没想好')
  await page.getByRole('button', { name: '取消' }).click()
  await field.waitFor({ state: 'hidden' })
  await write()
  expect(await field.inputValue()).toBe('')
  await field.fill(remark)
  await page.goBack()
  await field.waitFor({ state: 'hidden' })
  await write()
  expect(await field.inputValue()).toBe(remark)

  const address = new URL(page.url()).hash.slice(1)
  const phone = await openSignedIn(address, '13600002109')
  const slower = await openSignedIn(address, manager)
  await slower.getByRole('button', { name: '报告解读' }).click()
  await page.getByRole('button', { name: '提交' }).click()
  await page.getByText('提交成功').waitFor()
  await setLocked(phone, true)
  await setLocked(phone, false)
  await phone.getByText(remark).waitFor({ state: 'attached' })
  await slower.getByPlaceholder('请输入内容').fill('请跟进')
  await slower.getByRole('button', { name: '提交' }).click()
  await slower.getByRole('button', { name: '报告解读' }).waitFor({ state: 'detached' })
  await page.getByRole('button', { name: '完成并推送' }).click()
  await page.getByRole('button', { name: '立即推送' }).click()
  await page.getByRole('button', { name: '已推送' }).waitFor()

  const reader = await openSignedIn(CHAT, manager)
  await reader.getByText('禾景天境').last().waitFor()
  await reader.getByRole('button', { name: '查看周报' }).last().click()
  await reader.getByText('禾景天境周报').waitFor()
  await reader.getByRole('article').nth(1).getByText(remark).waitFor({ state: 'attached' })
})
