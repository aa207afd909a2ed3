import type { Locator, Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { customers } from '../server/customers/customers'
import { visits } from '../server/visits/visits'
import { goTo, holdRequests as holdBack, openSignedIn, topPage, useApp, waitForTopPage } from './app'
import { drag, swipeAndHold } from './touch'

useApp()

const home = '/plapp-lumen/index'
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })
/** The last section with this heading, because the page itself is a section that contains all headings. */
const card = (page: Page, name: string) => page.locator('section').filter({ has: page.getByRole('heading', { name, exact: true }) }).last()
const titles = (page: Page) => page.locator(`[data-path="${home}"] section h2`).allInnerTexts()

async function middle(of: Locator): Promise<number> {
  const { x, width } = (await of.boundingBox())!
  return x + width / 2
}

async function longPress(page: Page, name: string): Promise<void> {
  await page.waitForTimeout(1000) // for a second after a scroll, cards ignore long presses
  await card(page, name).getByRole('heading').click({ delay: 600 })
}

it('shows the figures of the chosen period and group, and opens the visits behind them', async () => {
  const page = await openSignedIn(home)
  const groups = page.getByRole('tablist').filter({ hasText: '客户经营' })
  await groups.evaluate(strip => void (strip.scrollLeft = 50))
  await tab(page, '总').click()
  const ownIds = new Set(customers.filter(({ estateId, consultantId }) => estateId === '501' && consultantId === '101').map(({ id }) => id))
  const came = new Set(visits.filter(({ customerId, special }) => ownIds.has(customerId) && !special).map(({ customerId }) => customerId))
  await card(page, '到访客户').getByText(`${came.size}人`).waitFor()
  expect(await groups.evaluate(({ scrollLeft }) => scrollLeft), 'the tabs stay where the user has scrolled them').toBe(50)

  await tab(page, '客户经营').click()
  const isLevel = (level: string) => customers.filter(({ id, intent }) => came.has(id) && intent === level).length
  for (const level of ['A', 'B', 'C'])
    await card(page, '意向客户').getByRole('listitem').filter({ hasText: `意向${level}` }).getByText(String(isLevel(level)), { exact: true }).waitFor()

  await tab(page, '团队管理').click()
  expect(await titles(page)).toEqual(['工作表现', '工作质量', '接待时长', '使用数据'])
  await card(page, '工作表现').getByText('陈婉清').click()
  await waitForTopPage(page, '/plapp-lumen/dataDetail/displayData')
  // The figure counts only visits where the consultant was the main one. So the list that it opens is filtered by `majorUserIdsStr`.
  await page.getByRole('listitem').getByText('录音覆盖率').waitFor()
  await page.locator('[data-path="/plapp-lumen/dataDetail/displayData"] button[aria-current=true]').click()
  await waitForTopPage(page, '/plapp-aicard/aiCard/cardList')
  expect(page.url()).toContain('majorUserIdsStr=101')
  await page.goBack()
  await waitForTopPage(page, '/plapp-lumen/dataDetail/displayData')
  await page.goBack()
  await waitForTopPage(page, home)
  await page.reload()
  await waitForTopPage(page, home)
  expect(await tab(page, '总').getAttribute('aria-selected')).toBe('true')
  expect(await tab(page, '团队管理').getAttribute('aria-selected')).toBe('true')
})

it('shows the same figures on a card and on its detail page', async () => {
  const page = await openSignedIn(home, '13600002108')
  await tab(page, '总').click()
  const figuresOn = async (place: Locator) => (await place.allInnerTexts()).join().match(/\d[\d.]*/g) ?? []
  const cards = {
    客户经营: { 意向客户: 'intentCount', 客户成交: 'dealCount' },
    团队管理: { 工作表现: 'displayData', 工作质量: 'qualityData', 接待时长: 'timeCount', 使用数据: 'useData' },
    销讲执行: { 客户抗性点: 'attentionIndex', 销售热词: 'hotWordList', 项目卖点: 'projectSellList', 挖需话术统计: 'demandList' },
    风控: { 特殊来访: 'specialVisitList', 风险预警: 'warningList' },
  }
  for (const [group, behind] of Object.entries(cards)) {
    await tab(page, group).click()
    for (const [name, path] of Object.entries(behind)) {
      const content = card(page, name).getByRole('link').or(card(page, name).getByRole('row').nth(1))
      const figures = (await figuresOn(content)).slice(0, 3)
      await content.click()
      await waitForTopPage(page, `/plapp-lumen/dataDetail/${path}`)
      await expect.poll(() => figuresOn(topPage(page)), { message: name }).toEqual(expect.arrayContaining(figures))
      expect(await topPage(page).getByText('暂无数据').count(), name).toBe(0)
      await page.goBack()
      await waitForTopPage(page, home)
    }
  }
})

it('opens a card\'s details for the period chosen in this window, not in another window', async () => {
  const page = await openSignedIn(home)
  await tab(page, '总').click()
  const other = await page.context().newPage()
  await other.goto(page.url())
  await tab(other, '日').click()
  await card(page, '到访客户').getByText('首访').click()
  const behind = page.locator('[data-path="/plapp-lumen/dataDetail/visitCount"]')
  await behind.getByRole('tab', { name: '总', exact: true, selected: true }).waitFor()
})

it('keeps the settings of a card, and refuses to save a card without data to show', async () => {
  const page = await openSignedIn(home)
  await tab(page, '总').click()
  await longPress(page, '到访客户')
  await page.getByText('编辑卡片').click()
  const sheet = page.getByRole('dialog')
  for (const stage of ['特殊到访', '首访', '复访', '三访+'])
    await sheet.getByText(stage).click()
  await sheet.getByText('确定').click()
  await page.getByText('除特殊来访外，至少选择一个展示数据').waitFor()
  await sheet.getByText('次', { exact: true }).click()
  await Promise.all([page.waitForResponse('**/card/info/save*'), sheet.getByText('确定').click()])
  await expect.poll(() => card(page, '到访客户').getByRole('listitem').allInnerTexts()).toHaveLength(1)

  await page.reload()
  await card(page, '到访客户').getByText('特殊到访').waitFor()

  await tab(page, '团队管理').click()
  await card(page, '接待时长').getByText('30-60分钟').scrollIntoViewIfNeeded()
  await longPress(page, '接待时长')
  await page.getByText('编辑卡片').click()
  await sheet.getByPlaceholder('请输入').nth(1).tap()
  await page.keyboard.type('45')
  const save = await holdBack(page, '**/card/info/save*')
  await sheet.getByText('确定').click()
  await card(page, '接待时长').getByText('0-45分钟').waitFor()

  await longPress(page, '接待时长')
  await page.getByText('编辑数据看板').click()
  await waitForTopPage(page, '/plapp-lumen/dataMethod/myMethod')
  await save()
  await page.getByRole('button', { name: '保存' }).click()
  await waitForTopPage(page, home)
  await page.reload()
  await card(page, '接待时长').getByText('0-45分钟').waitFor()
})

it('shows an error on the card that failed to load, and reloads it on a tap', async () => {
  const page = await openSignedIn(home)
  await page.route('**/lumen/data/visit*', route => route.fulfill({ json: { code: '1', msg: '服务器开小差了', data: null } }))
  await tab(page, '总').click()
  await card(page, '到访客户').getByText('点击重试').waitFor()
  await card(page, '销讲执行率').getByText('方差').waitFor()
  await page.unroute('**/lumen/data/visit*')
  await card(page, '到访客户').getByText('点击重试').click()
  await card(page, '到访客户').getByText('最近一条数据同步于').waitFor()
})

it.each([['warningList', /^\d+次$/], ['hotWordList', '开场破冰']])('loads all parts of %s when the user retries after an error', async (name, beside) => {
  const page = await openSignedIn()
  await page.route('**/lumen/**', route => route.fulfill({ json: { code: '1', msg: '服务器开小差了', data: null } }))
  await goTo(page, `/plapp-lumen/dataDetail/${name}`)
  const retry = page.getByRole('button', { name: '点击重试' })
  await retry.waitFor()
  await page.unroute('**/lumen/**')
  await retry.click()
  await page.getByText(beside).waitFor()
})

it('leads from a card through its periods, teams and consultants to the customers', async () => {
  const page = await openSignedIn(home, '13600002104')
  // A user who only looks at the portrait finds the home page unchanged.
  await page.getByRole('button', { name: '画像分析' }).click()
  await page.getByText('分组画像配置').waitFor() // opens by itself the first time
  await page.goBack()
  for (const step of ['下一步', '下一步', '知道了'])
    await page.getByRole('button', { name: step }).click()
  await page.goBack()
  await waitForTopPage(page, home)
  await card(page, '到访客户').getByText('最近一条数据同步于').click()
  const detail = page.locator('[data-path="/plapp-lumen/dataDetail/visitCount"]')

  // Older periods are added on the left only after the user lifts the finger. The columns on the screen must not move.
  const columns = detail.locator('button[aria-current]')
  const newest = columns.last()
  await newest.waitFor()
  const strip = newest.locator('..')
  const before = 11
  await expect.poll(() => columns.count()).toBe(before)
  await strip.evaluate(strip => void (strip.scrollLeft /= 2))
  const older = page.waitForResponse('**/lumen/data/visit/time*')
  const release = await swipeAndHold(strip, 300)
  await older
  await page.waitForTimeout(300)
  const left = async () => (await newest.boundingBox())!.x
  const place = await left()
  expect(await columns.count()).toBe(before)
  await release()
  await expect.poll(() => columns.count()).toBe(before + 10)
  expect(Math.abs(await left() - place)).toBeLessThan(2)

  // When the user changes the period, the current column must be under the marker, even if there was only one column before.
  const turnTo = (period: string) => detail.getByRole('tab', { name: period, exact: true }).click()
  await turnTo('总')
  await expect.poll(() => columns.count()).toBe(1)
  await turnTo('周')
  await detail.getByRole('button', { name: /^12\/28-1\/3 / }).waitFor()
  await turnTo('日')
  await expect.poll(() => columns.count()).toBeGreaterThan(1)
  const marker = await middle(detail.getByRole('status'))
  await expect.poll(async () => Math.abs(await middle(detail.locator('button[aria-current=true]')) - marker)).toBeLessThan(2)

  // The last of two choices counts, even if the answer to the first one arrives later.
  await turnTo('总')
  const tile = (name: string) => detail.getByRole('button', { name: new RegExp(`^${name}`) })

  const rows = detail.getByRole('listitem')
  const ranks = '**/lumen/data/visit/rank*'
  let answerLate = () => {}
  const isLate = new Promise<void>(resolve => answerLate = resolve)
  await page.route(ranks, async (route) => {
    if (JSON.parse(route.request().postDataJSON().config).visitType === 'second')
      await isLate
    await route.continue()
  })
  await tile('复访').click()
  await tile('首访').click()
  await rows.first().getByText('首访').waitFor()
  const late = page.waitForResponse(ranks)
  answerLate()
  await (await late).finished()
  await page.waitForTimeout(200)
  expect(await rows.count()).toBeGreaterThan(0)
  await tile('销售二组').click()
  await expect.poll(() => rows.count()).toBe(3)
  const count = Number(await rows.first().locator('span').last().textContent())
  expect(count).toBeGreaterThan(0)
  await rows.first().click()
  await page.getByRole('button', { name: '打开Lumen分组' }).click()
  await waitForTopPage(page, '/plapp-customer/customer/index')
  await page.getByText('置顶临时分组').waitFor()
  await expect.poll(() => page.getByText(/^1\d\d\*{4}\d{4}$/).count()).toBe(Math.min(count, 10))
  await page.getByRole('dialog', { name: '置顶临时分组' }).click()

  // The home page still counts all customers, not only this group.
  await page.getByRole('navigation').last().getByText('数据').click()
  await page.getByRole('button', { name: '画像分析' }).waitFor()
  expect(await page.getByRole('button', { name: '删除分组' }).count()).toBe(0)
})

it('counts only the customers that the book shows, and keeps this filter when the user adds to it', async () => {
  const book = '/plapp-customer/customer/index'
  const page = await openSignedIn(book, '13600002104')
  await page.evaluate(() => ['TEMP_GROUP_GUIDE', 'SELECT_POP_GUIDE', 'TEMP_GROUP_TOP_GUIDE'].forEach(name => localStorage.setItem(`_AI_CUSTOMER_${name}`, 'false')))
  await page.reload()
  const button = (name: string) => topPage(page).getByRole('button', { name, exact: true })
  const filterBy = async (choices: Record<string, string[]>) => {
    await button('临时分组').click()
    await waitForTopPage(page, '/plapp-customer/edit/tempGroup')
    for (const [field, options] of Object.entries(choices)) {
      await button(field).click()
      for (const name of options)
        await topPage(page).getByRole('checkbox', { name, exact: true }).click()
      await button('确认').click()
      await button('确认').waitFor({ state: 'hidden' })
    }
    await button('完成').click()
    await waitForTopPage(page, book)
  }
  await filterBy({ 客户分组: ['提醒'], 来访阶段: ['复访'] })

  await page.getByRole('navigation').last().getByText('数据').click()
  await button('画像分析').getByText('提醒>复访').waitFor()
  await tab(page, '总').click()
  const openFirst = async (name: string) => {
    await goTo(page, `/plapp-lumen/dataDetail/${name}`)
    await waitForTopPage(page, `/plapp-lumen/dataDetail/${name}`)
    const row = topPage(page).getByRole('listitem').first()
    const count = Number(/\d+(?=\/|$)/.exec((await row.textContent())!)![0])
    await row.getByRole('button').click()
    return count
  }
  // The list of visits can't be filtered by customers.
  await openFirst('timeCount')
  await page.getByRole('status').getByText('暂不支持穿透').waitFor()

  const count = await openFirst('visitCount')
  expect(count).toBeGreaterThan(0)
  await button('打开Lumen分组').click()
  await waitForTopPage(page, book)
  const temporary = topPage(page).getByRole('tab', { name: `临时分组 ${count}`, exact: true })
  await temporary.waitFor()
  // The number of the former filter goes at once.
  const answerCount = await holdBack(page, '**/group-count*')
  await filterBy({ 意向户型: ['两房', '三房', '四房', '复式'] })
  await topPage(page).getByText(/意向户型：/).waitFor()
  await topPage(page).getByRole('tab', { name: '临时分组', exact: true }).waitFor()
  await answerCount()
  await temporary.waitFor()
})

it('opens the recording in which a customer objected', async () => {
  const page = await openSignedIn(home)
  await tab(page, '总').click()
  await tab(page, '销讲执行').click()
  await card(page, '客户抗性点').getByRole('row').nth(1).click()
  await waitForTopPage(page, '/plapp-lumen/dataDetail/attentionIndex')
  await topPage(page).getByRole('row').nth(1).click()
  const sheet = page.getByRole('dialog')
  await sheet.getByText('来自AI自动生成分析内容').waitFor()
  const passage = sheet.getByRole('button', { name: /\*{4}/ }).first()
  await passage.click()
  await waitForTopPage(page, '/plapp-aicard/resouce/detail')
  await topPage(page).getByRole('slider').first().waitFor()
})

it('lets a manager review a risk, and lowers the number of risks to review', async () => {
  const page = await openSignedIn('/plapp-lumen/index', '13600002104')
  await tab(page, '总').click()
  await tab(page, '风控').click()
  await card(page, '风险预警').getByRole('tab', { name: '待复核' }).click()
  await card(page, '风险预警').getByRole('row').nth(1).click()
  const detail = page.locator('[data-path="/plapp-lumen/dataDetail/warningList"]')
  await detail.getByRole('tab', { name: '待复核' }).click()
  const total = async () => Number.parseInt((await detail.locator('section').first().locator('p').textContent())!)
  const point = detail.getByRole('row').nth(1)
  await point.click()
  await expect.poll(total).toBeGreaterThan(0)
  const waiting = await total()
  await detail.getByRole('dialog').getByText('陈婉清').click()
  await detail.getByText('有效风控').click()
  await page.getByText('操作成功').waitFor()
  await detail.getByRole('dialog').getByText('有效风控', { exact: true }).waitFor()
  await detail.getByRole('dialog').getByRole('link').click()
  await waitForTopPage(page, '/plapp-aicard/resouce/detail')
  await page.goBack()
  await waitForTopPage(page, '/plapp-lumen/dataDetail/warningList')
  await page.goBack()
  await expect.poll(total).toBe(waiting - 1)

  await point.click()
  await detail.getByRole('dialog').getByText('陈婉清').click()
  // The user closes the player before the server has answered.
  const answer = await holdBack(page, '**/analysis/check*')
  await detail.getByText('无效风控').click()
  await page.goBack()
  await detail.getByRole('dialog').last().waitFor({ state: 'hidden' })
  await answer()
  await expect.poll(total).toBe(waiting - 2)
  await detail.getByRole('button', { name: '返回' }).click()
  await waitForTopPage(page, '/plapp-lumen/index')
  await expect.poll(() => card(page, '风险预警').textContent()).toContain(`${waiting - 2}次`)
})

it('lets the user rearrange a data board, stop using it, and use it again', async () => {
  const page = await openSignedIn(home, '13600002104')
  const openBoard = async (name: string) => {
    await page.getByLabel('先进方法').click()
    await page.getByText('更多方法').click()
    await page.locator('[data-path="/plapp-lumen/dataMethod/moreMethods"]').getByText(name).click()
  }
  await openBoard('案场五步数据管理法')
  const row = (name: string) => page.getByRole('listitem').filter({ has: page.getByRole('checkbox', { name, exact: true }) }).last()
  await drag(row('项目卖点').locator('.card-handle'), row('销讲执行率').locator('.card-handle'))
  await row('客户抗性点').getByRole('checkbox').click()
  await page.getByRole('button', { name: '添加', exact: true }).nth(1).click()
  await page.getByRole('dialog').getByRole('checkbox', { name: '到访客户' }).click()
  await page.goBack() // closes the list of cards
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await page.getByRole('button', { name: '修改名称' }).first().click()
  await page.getByRole('dialog').getByRole('textbox').fill('五步法')
  await page.getByRole('dialog').getByText('确定').click()
  await topPage(page).getByText('五步法').waitFor()
  // The user changes a card before the new board has loaded. The new board must still appear.
  const read = await holdBack(page, /card\/template\/\d/, 1)
  await page.getByText('保存').click()
  await waitForTopPage(page, home)
  await tab(page, '销讲执行').click()
  await card(page, '销讲执行率').getByText('卖点', { exact: true }).click()
  await read()
  const arranged = ['到访客户', '项目卖点', '销讲执行率', '销售热词', '挖需执行率', '挖需话术统计', '销讲说辞']
  await expect.poll(() => titles(page)).toEqual(arranged)
  await page.reload()
  await card(page, '项目卖点').waitFor()
  expect(await titles(page)).toEqual(arranged)

  await openBoard('五步法')
  await page.getByText('取消使用').click()
  await waitForTopPage(page, home)
  await page.getByText('我的方法').waitFor()
  await goTo(page, '/plapp-lumen/dataMethod/methodDetail')
  await page.getByText('运用实践方法').click()
  await waitForTopPage(page, home)
  await tab(page, '销讲执行').click()
  await expect.poll(() => titles(page)).toEqual(arranged)
})

it('copies the monthly report even if the browser denies access to the clipboard', async () => {
  const page = await openSignedIn(home)
  await page.context().grantPermissions(['clipboard-read'])
  await page.getByText(/^月报/).click()
  await page.getByText('复制月报').click()
  await page.getByText('复制成功').waitFor()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain('客户抗性点')
})
