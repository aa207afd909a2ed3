import type { Page, Route } from 'playwright-core'
import { expect, it } from 'vitest'
import { confirmSheet, goTo, holdRequests, openSignedIn, topPage, useApp, waitForTopPage } from './app'

useApp()

const cockpit = '/plapp-aicard/cockpit/index'
const manager = '13600002104'
const card = (page: Page, name: string) => page.locator('section').filter({ has: page.getByRole('heading', { name, exact: true }) }).last()

it('loads only cards near the screen, stays usable meanwhile, and opens the list behind a figure', async () => {
  const page = await openSignedIn(undefined, manager)
  const urls: string[] = []
  page.on('request', request => urls.push(request.url()))
  const answer = await holdRequests(page, '**/board/audio:stat*')
  await page.route('**/board/visit:statistic*', route => route.fulfill({ json: { code: '1', msg: '服务器开小差了', data: null } }))
  await goTo(page, cockpit)
  await card(page, '到访数据').getByText('点击重试').waitFor()
  await page.locator('section[aria-busy=true]', { hasText: '录音数据' }).waitFor()
  expect(urls.filter(url => url.includes('/board/tag:rank'))).toEqual([])
  await card(page, '关注重点').scrollIntoViewIfNeeded()
  await card(page, '关注重点').getByText('学区').waitFor()

  await page.unroute('**/board/visit:statistic*')
  await card(page, '到访数据').getByText('点击重试').click()
  await answer()
  await card(page, '录音数据').getByText('录音异常').waitFor()
  await card(page, '到访数据').getByText('来访总量').click()
  await waitForTopPage(page, '/plapp-aicard/visitGross/index')
  const figure = page.getByRole('row').nth(1).getByRole('button')
  const count = Number.parseInt((await figure.textContent())!)
  await figure.click()
  await waitForTopPage(page, '/plapp-aicard/aiCard/visitList')
  await page.getByText(`共 ${count} 条`).waitFor()
})

it('updates the number of special visits when a visit is marked as special', async () => {
  const page = await openSignedIn(cockpit, manager)
  const special = card(page, '到访数据').getByRole('button', { name: /^特殊来访/ })
  const count = Number.parseInt((await special.textContent())!.replace('特殊来访', ''))
  await card(page, '到访数据').getByText('来访总量').click()
  await page.getByRole('row').nth(1).getByRole('button').click()
  await waitForTopPage(page, '/plapp-aicard/aiCard/visitList')
  await topPage(page).getByText(/1\d\d\*{4}\d{4}/).first().click()
  await page.getByText('来访状态').click()
  await page.getByText('拿资料').click()
  await page.getByText('提交反馈').click()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  const answer = await holdRequests(page, '**/board/visit:statistic*')
  for (const path of ['/plapp-aicard/aiCard/visitList', '/plapp-aicard/visitGross/index', cockpit]) {
    await page.goBack()
    await waitForTopPage(page, path)
  }
  expect(await special.isVisible()).toBe(true)
  await answer()
  await expect.poll(() => special.textContent()).toContain(`特殊来访${count + 1}`)
})

it('counts a visit for the new consultant\'s team, even if its figures were already loaded', async () => {
  const page = await openSignedIn(cockpit, manager)
  await card(page, '到访数据').getByText('来访总量').click()
  const figure = page.getByRole('row', { name: '陈婉清' }).getByRole('button')
  const count = Number.parseInt((await figure.textContent())!)
  await page.getByRole('button', { name: '销售二组' }).click()
  await page.getByRole('row', { name: '沈立' }).getByRole('button').click()
  await waitForTopPage(page, '/plapp-aicard/aiCard/visitList')
  await topPage(page).getByText(/1\d\d\*{4}\d{4}/).first().click()
  await page.getByText('接待销售').click()
  await page.getByText('编辑').first().click()
  await page.getByRole('button', { name: '陈婉清' }).click()
  await page.getByText('确定').click()
  await page.getByText('确认', { exact: true }).click()
  await page.getByText('操作成功').waitFor()
  for (const path of ['/plapp-aicard/aiCard/visitList', '/plapp-aicard/visitGross/index']) {
    await page.goBack()
    await waitForTopPage(page, path)
  }
  await page.getByRole('button', { name: '销售一组' }).click()
  await expect.poll(() => figure.textContent()).toBe(`${count + 1}组`)
})

it('does not scroll the cockpit while a filter list is open, even after a retry', async () => {
  const page = await openSignedIn(undefined, manager)
  await page.route(/card:avaliable|team\/list/, route => route.fulfill({ json: { code: '1', msg: '服务器开小差了', data: null } }), { times: 2 })
  await goTo(page, cockpit)
  await page.getByText('点击重试').click()
  const title = page.getByRole('heading', { name: '管理驾驶舱' })
  const place = await title.boundingBox()
  await page.getByRole('button', { name: '全部团队' }).click()
  await page.getByRole('button', { name: '销售一组' }).waitFor()
  await page.mouse.move(180, 700)
  await page.mouse.wheel(0, 300)
  await page.waitForTimeout(300)
  expect(await title.boundingBox()).toEqual(place)
})

it('shows the speech statistics of the chosen consultant, down to the words of a talk point', async () => {
  const page = await openSignedIn(cockpit, manager)
  const talk = card(page, '案场标准接待')
  await talk.scrollIntoViewIfNeeded()
  const choose = () => talk.getByText('话术维度总执行率').click()
  await choose()
  const turnToTeams = () => page.getByRole('dialog').getByText('团队', { exact: true }).click()
  await turnToTeams()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await choose()
  const answer = await holdRequests(page, '**/saleModel:statByTeam*')
  await turnToTeams()
  await page.getByRole('dialog').getByText('销售二组').waitFor({ state: 'hidden' })
  await answer()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await choose()
  await page.getByLabel('展开').last().click()
  await page.getByRole('dialog').getByText('许静宜').click()
  await talk.getByText('许静宜').waitFor()
  await talk.getByText('区域配套').click()
  await page.waitForTimeout(1000) // for a moment, the chart ignores a second tap
  await talk.getByText('交通配套').click()
  await page.getByText('江湾站').waitFor()
})

it('hides figures when the period changes, keeps them if a refresh fails, and counts new verdicts', async () => {
  const page = await openSignedIn(cockpit, manager)
  const refuse = (route: Route) => route.fulfill({ json: { code: '1', msg: '服务器开小差了', data: null } })
  const turnTo = async (from: string, to: string) => {
    await page.getByRole('button', { name: from }).click()
    await page.getByRole('button', { name: to }).click()
  }
  await page.route('**/board/tag:*', refuse)
  await card(page, '接待时长').scrollIntoViewIfNeeded()
  const total = card(page, '接待时长').getByRole('definition').first()
  await expect.poll(() => total.textContent()).toMatch(/\d/)
  await page.route('**/board/serve:*', refuse)
  await turnTo('近7日', '近90日')
  await card(page, '接待时长').getByText('点击重试').waitFor()
  expect(await total.textContent()).not.toMatch(/\d/)

  const labels = card(page, '客户标签')
  await labels.scrollIntoViewIfNeeded()
  await labels.getByText('点击重试').waitFor()
  await page.unroute('**/board/tag:*')
  await labels.getByText('点击重试').click()
  await labels.getByRole('button', { name: '维度：全部维度' }).click()
  await page.getByText('抗性', { exact: true }).waitFor()
  await confirmSheet(page)

  const [risks, promises] = [card(page, '风险预警'), card(page, '夸大承诺')]
  await risks.scrollIntoViewIfNeeded()
  const waiting = async () => (await risks.getByText(/^待复核：/).allInnerTexts()).reduce((sum, text) => sum + Number(/\d+/.exec(text)), 0)
  await expect.poll(waiting).toBeGreaterThan(0)
  const before = await waiting()
  await promises.getByRole('button').filter({ has: page.getByLabel('待复核') }).first().click()
  await page.getByText('有效风控', { exact: true }).click()
  await expect.poll(waiting).toBe(before - 1)
  await page.goBack()

  await risks.getByRole('link').first().click()
  await waitForTopPage(page, '/plapp-aicard/cockpit/riskList')
  const refused = page.waitForResponse('**/board/risk:statByUser*')
  await page.route('**/board/risk:*', refuse)
  await page.goBack()
  await (await refused).finished()
  await page.waitForTimeout(200)
  expect(await waiting()).toBe(before - 1)
})

it('does not let consultants open the cockpit', async () => {
  const page = await openSignedIn(cockpit)
  await page.getByText('暂无权限').waitFor()
})

it('does not refuse access when the user\'s rights cannot be loaded', async () => {
  const page = await openSignedIn(cockpit, manager)
  await page.route('**/ai-voice/permission*', route => route.fulfill({ json: { code: '500', msg: '服务繁忙', data: null } }))
  await page.evaluate(() => localStorage.removeItem('_AI_CARD_PERMISSION'))
  await page.reload()
  await card(page, '到访数据').getByText('来访总量').waitFor()
  await goTo(page, '/plapp-aicard/aiCard/cardList')
  const again = page.getByText('加载失败，点击重试')
  await again.waitFor()
  await page.unrouteAll()
  await again.click()
  await page.getByRole('tab', { name: '来访客户' }).waitFor()
})
