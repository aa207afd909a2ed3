import type { Locator, Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { sleep } from '@/utils/pace'
import { expectErrors, goTo, holdRequests, openApp, openSignedIn, useApp, waitForTopPage } from './app'
import { drag, swipeAndHold } from './touch'

useApp()

const [book, portrait] = ['/plapp-customer/customer/index', '/plapp-customer/portrait/index']
const topPage = (page: Page) => page.locator('section:not([inert])')
const button = (page: Page, name: string | RegExp) => topPage(page).getByRole('button', { name, exact: true })
const numberIn = async (place: Locator) => Number(/\d+/.exec((await place.textContent())!)![0])

/** Closes the explanations that cover a page at its first use. */
async function tapThrough(page: Page): Promise<void> {
  const next = page.getByRole('button', { name: /下一步|知道了/ })
  await next.waitFor()
  while (await next.count())
    await next.click()
}

/** The number of customers in the list, as the selected tab shows it. */
async function listed(page: Page): Promise<number> {
  await topPage(page).getByRole('article').first().waitFor()
  return numberIn(topPage(page).getByRole('tab', { selected: true }))
}

async function pullFar(page: Page): Promise<void> {
  await drag(button(page, '切换角色'), topPage(page).getByRole('navigation').last())
  await waitForTopPage(page, portrait)
}

const card = (page: Page, name: string) => topPage(page).getByRole('article').filter({ has: page.getByRole('heading', { name }) })
const counted = (page: Page, name = '购房目的') => numberIn(card(page, name).locator('header'))

/** Opens the customers behind the longest bar of a card, and returns the bar's number. */
async function openLongestBar(page: Page, name: string): Promise<number> {
  await card(page, name).getByRole('button', { name: '条形图' }).click()
  const bar = card(page, name).getByRole('listitem').first()
  const count = await numberIn(bar.locator('b'))
  // Bars ignore taps for a second after a scroll, and Playwright scrolls to a bar that is still covered.
  await page.waitForTimeout(1200)
  await bar.getByRole('button').click()
  await button(page, '前往Lumen客户列表').click()
  await waitForTopPage(page, book)
  return count
}

it('opens the customers behind each figure of a filtered portrait, and goes back step by step', async () => {
  const page = await openSignedIn(book, '13600002104')
  await expect.poll(() => listed(page)).toBeGreaterThan(0)
  const allCount = await listed(page)
  await button(page, '临时分组').click()
  await tapThrough(page)
  await button(page, '意向户型').click()
  await page.getByRole('dialog', { name: '批量选择' }).click()
  for (const name of ['三房', '四房'])
    await topPage(page).getByRole('checkbox', { name }).click()
  await button(page, '确认').click()
  await button(page, '完成').click()
  await waitForTopPage(page, book)
  await page.getByRole('dialog', { name: '置顶临时分组' }).click()
  await expect.poll(() => listed(page)).toBeLessThan(allCount)
  const filtered = await listed(page)

  const request = page.waitForRequest('**/has-first*')
  await pullFar(page)
  expect(Object.keys((await request).postDataJSON())).toEqual(['key', 'tenantId', 'estateId', 'currentUserId'])
  await button(page, '关闭').click()
  await tapThrough(page)
  expect(await counted(page)).toBe(filtered)
  for (const period of ['月', '总'])
    await topPage(page).getByRole('tab', { name: period, exact: true }).click()
  await expect.poll(() => counted(page)).toBe(filtered)
  const first = await openLongestBar(page, '购房目的')
  expect(first).toBeLessThan(filtered)
  await expect.poll(() => listed(page)).toBe(first)

  // The list must hold only customers whom the filter has chosen, not all who want such rooms.
  await pullFar(page)
  const second = await openLongestBar(page, '意向户型')
  expect(second).toBeLessThan(first)
  await expect.poll(() => listed(page)).toBe(second)

  for (const before of [first, filtered]) {
    await button(page, '返回上一步').click()
    await waitForTopPage(page, portrait)
    await expect.poll(() => counted(page)).toBe(before)
    await page.goBack()
    await waitForTopPage(page, book)
    await expect.poll(() => listed(page)).toBe(before)
  }
})

it('opens the customers behind a figure, even if another window shows a different portrait', async () => {
  const page = await openSignedIn(book)
  await topPage(page).getByRole('article').first().waitFor()
  await pullFar(page)
  await button(page, '关闭').click()
  await tapThrough(page)
  const other = await page.context().newPage()
  await other.goto(page.url().split('#')[0]!)
  await topPage(other).getByRole('tab', { name: '高意向待签约' }).click()
  await topPage(other).getByRole('article').first().waitFor()
  await pullFar(other)
  const allCount = await counted(page)
  await topPage(page).getByRole('tab', { name: '月' }).or(topPage(page).getByText('月', { exact: true })).first().click()
  await expect.poll(() => counted(page)).toBeLessThan(allCount)
  const count = await openLongestBar(page, '购房目的')
  await expect.poll(() => listed(page)).toBe(count)
})

it('saves a card as a picture, removes it, and shows the customers behind a figure on the data board', async () => {
  const page = await openSignedIn(book, '13600002105')
  // The customers are on the screen, but not counted yet.
  const count = await holdRequests(page, '**/customer/group-count*')
  await page.reload()
  await topPage(page).getByRole('article').first().waitFor()
  await pullFar(page)
  await count()
  await button(page, '关闭').click()
  await tapThrough(page)
  const choose = async (action: string) => {
    await card(page, '购房目的').getByRole('heading').hover()
    // Cards ignore a long press for a second after a scroll, and Playwright scrolls to a card that is still covered.
    await page.waitForTimeout(1200)
    await page.mouse.down()
    await button(page, action).waitFor()
    await page.mouse.up()
    await button(page, action).click()
  }
  await choose('保存图片')
  const poster = page.getByRole('dialog', { name: '保存图片' })
  await poster.getByText(`统计量：${await counted(page)}客户`).waitFor()
  const files: unknown[] = []
  page.on('download', file => files.push(file))
  await poster.getByRole('button', { name: '保存图片' }).dblclick({ delay: 60 })
  await poster.waitFor({ state: 'hidden' })
  await choose('移除')
  await card(page, '购房目的').waitFor({ state: 'detached' })

  // The user shows the card again, and goes back before the server knows it.
  await page.route('**/group-sort/show*', async (route) => {
    await sleep(1500)
    await route.continue()
  })
  await button(page, '更多').click()
  await button(page, /^编辑Lumen画像/).click()
  await page.getByRole('switch', { name: '购房目的' }).click()
  await page.goBack()
  await card(page, '购房目的').waitFor()
  expect(files).toHaveLength(1)

  await button(page, '更多').click()
  const hidesUnknown = page.getByRole('switch', { name: '过滤未知画像' })
  await hidesUnknown.click()
  await expect.poll(() => hidesUnknown.getAttribute('aria-checked')).toBe('true')
  await page.goBack()
  const further = topPage(page).locator('section', { has: page.getByRole('heading', { name: '更多画像' }) }).getByRole('button').first()
  const name = /\D+/.exec((await further.textContent())!)![0]
  const answers = /\/out\/graph\?/
  expectErrors('net::ERR_FAILED')
  await page.route(answers, route => route.request().postData()!.includes(name) ? route.abort() : route.continue())
  await further.click()
  const retry = page.getByRole('dialog').getByRole('button', { name: '点击重试' })
  await retry.waitFor()
  await page.unroute(answers)
  await retry.click()
  await retry.waitFor({ state: 'detached' })
  await page.goBack()

  await card(page, '意向户型').getByRole('button', { name: '条形图' }).click()
  const bar = card(page, '意向户型').getByRole('listitem').first()
  const request = page.waitForRequest('**/lumen/data/visit?*')
  await page.waitForTimeout(1200)
  await bar.getByRole('button').click()
  await button(page, '前往Lumen数据看板').click()
  await waitForTopPage(page, '/plapp-lumen/index')
  expect((await request).postData()).toContain('tag_rooms')
})

it('shows a shared portrait without a login, but no links to other pages', async () => {
  const page = await openSignedIn(book, '13600002108')
  await topPage(page).getByRole('article').first().waitFor()
  await pullFar(page)
  await button(page, '关闭').click()
  await tapThrough(page)
  const total = await counted(page)
  const written = page.waitForResponse('**/out/cache*')
  await button(page, '更多').click()
  await button(page, '复制链接').click()
  const { data: { key } } = await (await written).json()

  const guest = await openApp(`#${portrait}?type=outside&key=${key}`)
  await card(guest, '购房目的').getByRole('button', { name: '条形图' }).click()
  expect(await counted(guest)).toBe(total)
  await card(guest, '购房目的').getByRole('listitem').first().getByRole('button').click()
  expect(await guest.getByRole('dialog').count() + await guest.getByRole('button', { name: /返回|更多$/ }).count()).toBe(0)
  await guest.getByRole('tab', { name: '月' }).or(guest.getByText('月', { exact: true })).first().click()
  await expect.poll(() => counted(guest)).toBeLessThan(total)

  const stranger = await openApp(`#${portrait}?type=outside&key=guessed`)
  await stranger.getByText('内容已失效').first().waitFor()
})

it('reorders cards when their names are dragged, but not when the space beside them is', async () => {
  const page = await openSignedIn('/plapp-customer/portrait/cardSort')
  const rows = topPage(page).getByRole('listitem')
  await rows.first().waitFor()
  const names = await rows.allTextContents()
  await drag(rows.nth(9), rows.nth(4))
  await drag(rows.nth(8).locator('.truncate'), rows.nth(9).locator('.truncate'))
  await expect.poll(() => rows.allTextContents()).toEqual([...names.slice(0, 8), names[9], names[8], ...names.slice(10)])

  await swipeAndHold(rows.nth(8).locator('.truncate'), 60)
  const draggedCopy = page.locator('.sortable-copy')
  await draggedCopy.waitFor()
  await goTo(page, '/plapp-customer/customer/index')
  await draggedCopy.waitFor({ state: 'detached' })
})
