import type { Locator, Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { customers as known } from '../server/customers/customers'
import { expectErrors, holdRequests, openApp, openSignedIn, topPage, useApp, waitForTopPage } from './app'
import { signIn } from './signIn'
import { drag } from './touch'

useApp()

const book = '/plapp-customer/customer/index'
const tap = (page: Page, name: string | RegExp) => topPage(page).getByRole('button', { name, exact: true }).click()
const tab = (page: Page, name: string) => topPage(page).getByRole('tab', { name })
/** Only the chosen tab shows a number behind its name. */
const countOf = async (page: Page, name: string) => Number((await tab(page, name).textContent())!.replace(name, ''))
const customers = (page: Page) => topPage(page).getByRole('article')
const toast = (page: Page, text: string) => page.getByRole('status').getByText(text).waitFor()
/** The server sends this many customers at a time. */
const PAGE = 10
const refusal = { json: { code: '1', msg: '稍后再试', data: null } }

async function openBook(phone?: string): Promise<Page> {
  const page = await openSignedIn(book, phone)
  await customers(page).first().waitFor()
  return page
}

/** A list that has just scrolled ignores long presses and swipes. */
const REST_MS = 1100

async function longPress(row: Locator): Promise<void> {
  await row.scrollIntoViewIfNeeded()
  await row.page().waitForTimeout(REST_MS)
  await row.hover()
  await row.page().mouse.down()
  await row.page().getByRole('button', { name: /置顶/ }).waitFor()
  await row.page().mouse.up()
}

it('shows as many customers as the tab counts, and ignores late answers for other groups', async () => {
  const page = await openBook()
  const isComplete = (name: string) => async () => await customers(page).count() === Math.min(PAGE, await countOf(page, name))
  for (const name of ['提醒', '高意向待签约', '近一周动态', '共享给我']) {
    await tab(page, name).click()
    await expect.poll(isComplete(name)).toBe(true)
  }

  // The answer for the first group arrives after the answer for the second.
  const answer = await holdRequests(page, '**/customer/customer/list?*', 1)
  await tab(page, '提醒').click()
  await tab(page, '共享给我').click()
  await expect.poll(isComplete('共享给我')).toBe(true)
  await answer()
  await page.waitForTimeout(300)
  expect(await isComplete('共享给我')()).toBe(true)
})

it('accepts a tap that lands just beside a button', async () => {
  const page = await openBook()
  const { x, y, height } = (await topPage(page).getByRole('button', { name: 'AI助理' }).boundingBox())!
  const browser = await page.context().newCDPSession(page)
  await browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x - 6, y: y + height + 9, radiusX: 18, radiusY: 18 }] })
  await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await waitForTopPage(page, '/plapp-resources/ai/robot')
})

it('lets a mouse drag scroll the groups and change the group without opening a customer', async () => {
  const page = await openApp('', { hasTouch: false, isMobile: false, viewport: { width: 1280, height: 800 } })
  await signIn(page)
  await customers(page).first().waitFor()
  await page.waitForTimeout(REST_MS)
  /** Starts 36 px from the left. In a customer's row, that is on the picture, which a browser would drag out of the page. */
  const dragBy = async (what: Locator, right: number, down: number, button: 'left' | 'right' = 'left') => {
    const { x, y } = (await what.boundingBox())!
    await page.mouse.move(x + 36, y + 20)
    await page.mouse.down({ button })
    await page.mouse.move(x + 36 + right, y + 20 + down, { steps: 5 })
    expect(await page.getByText('松手').count()).toBe(0)
    await page.mouse.up({ button })
  }
  await dragBy(customers(page).first(), 0, 200, 'right')
  await dragBy(customers(page).first(), 0, 30)
  const groups = page.getByRole('tablist')
  await dragBy(groups, -30, 0)
  expect(await groups.evaluate(({ scrollLeft }) => scrollLeft)).toBe(30)
  await page.waitForTimeout(REST_MS)
  await dragBy(customers(page).first(), -200, 0)
  await expect.poll(() => tab(page, '提醒').getAttribute('aria-selected')).toBe('true')
  await customers(page).first().getByText(/\*{4}/).click()
  await waitForTopPage(page, '/plapp-customer/detail/index')
})

it('does not change the group when a second finger touches the list', async () => {
  const page = await openBook()
  await customers(page).first().waitFor()
  const browser = await page.context().newCDPSession(page)
  const [thumb, other] = [{ x: 340, y: 600 }, { x: 60, y: 500 }]
  for (const touchPoints of [[thumb], [thumb, other]])
    await browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
  await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  expect(await tab(page, '全部').getAttribute('aria-selected')).toBe('true')
})

it('reports an empty group, loads all customers after a pull, and retries after an error', async () => {
  const page = await openBook('13600002104')
  await tab(page, '关注').click()
  await topPage(page).getByText('暂无数据').waitFor()

  const [from, to] = [topPage(page).getByText('云栖江湾·二期'), topPage(page).getByText('暂无数据')]
  await drag(from, to)
  await toast(page, '当前分组无客户，无法启动画像分析')
  await page.route('**/customer/customer/list?*', route => route.fulfill(refusal), { times: 1 })
  await drag(from, to, 0.45)
  await topPage(page).getByText('稍后再试').waitFor()
  // While 刷新中 is shown, the page is still pulled down.
  await topPage(page).getByText('刷新中').waitFor({ state: 'detached' })
  // Scrolling to the end of the list loads it again, too, so the button may be gone before a real tap.
  await topPage(page).getByRole('button', { name: /点击重试/ }).dispatchEvent('click')
  await topPage(page).getByText('稍后再试').waitFor({ state: 'detached' })
  await customers(page).first().waitFor()
  expect(await tab(page, '全部').getAttribute('aria-selected')).toBe('true')
})

it('shows customers without waiting for counts, and loads missing groups and visit states on retry', async () => {
  const page = await openBook()
  await page.route('**/group-count*', () => {})
  for (const path of ['**/list-page/config*', '**/customer-group/config*'])
    await page.route(path, route => route.fulfill(refusal), { times: 1 })
  await page.reload()
  await customers(page).first().waitFor()
  await topPage(page).getByText('稍后再试，点击重试').waitFor()
  const states = customers(page).getByText(/^(?:新增客户|.访|五访及以上|认购|签约)$/)
  expect([await states.count(), await tab(page, '提醒').count()]).toEqual([0, 0])
  await tap(page, '稍后再试，点击重试')
  await tab(page, '提醒').waitFor()
  await states.first().waitFor()
})

it('shows the customers together with the shortcuts above them, even if these come later on a slow line', async () => {
  const page = await openBook()
  for (const [path, ms] of [['**/customer/customer/list?*', 1200], ['**/page-config/config*', 1700]] as const) {
    await page.route(path, async (route) => {
      await page.waitForTimeout(ms)
      await route.continue()
    })
  }
  await page.reload()
  await customers(page).first().waitFor()
  expect(await topPage(page).getByRole('button', { name: /关注学区$/ }).count()).toBe(1)
})

it('filters customers by conditions, and saves the conditions as a group with a shortcut', async () => {
  const page = await openBook('13600002104')
  await tap(page, '临时分组')
  await waitForTopPage(page, '/plapp-customer/edit/tempGroup')
  const guide = page.getByRole('dialog', { name: /设置|最近/ })
  await guide.waitFor()
  // The keyboard can't reach the page beneath the introduction, either.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await guide.click()
  await tap(page, '完成')
  await toast(page, '请先选择一个条件')
  await tap(page, '意向户型')
  await page.getByRole('dialog', { name: '批量选择' }).click()
  await topPage(page).getByRole('checkbox', { name: '四房' }).click()
  await tap(page, '确认')
  await topPage(page).getByRole('button', { name: '意向户型', description: '四房' }).waitFor()
  await tap(page, '完成')

  await waitForTopPage(page, book)
  await page.getByRole('dialog', { name: '置顶临时分组' }).click()
  const keep = topPage(page).getByRole('button', { name: /添加到“置顶”/ })
  await keep.click()
  await tap(page, '确定')
  await toast(page, '名称不能为空')
  await topPage(page).getByPlaceholder('请输入入口名称').fill('四 房')
  await tap(page, '确定')
  await toast(page, '操作成功')

  const shortcut = topPage(page).getByRole('button', { name: /^[1-9]\d* 四房$/ })
  const [count] = /\d+/.exec((await shortcut.textContent())!)!
  await shortcut.click()
  await waitForTopPage(page, '/plapp-customer/customer/cusGroup')
  await topPage(page).getByRole('heading', { name: '四房' }).waitFor()
  await customers(page).first().waitFor()

  // After the group is deleted, the user can save its conditions again.
  await page.goBack()
  await tap(page, '客户分组')
  await topPage(page).getByRole('button', { name: '编辑分组' }).dblclick({ delay: 100 })
  await tap(page, '编辑四房')
  await tap(page, '删除分组')
  await page.getByRole('button', { name: '确定删除' }).click()
  await waitForTopPage(page, book)
  await page.goBack()
  await keep.click()
  await keep.getByText(count, { exact: true }).waitFor()
})

it('selects several options in one slide, even if it starts on the first circle', async () => {
  const page = await openSignedIn('/plapp-customer/edit/index')
  await tap(page, '意向户型')
  await page.getByRole('dialog', { name: '批量选择' }).click()
  const options = topPage(page).getByRole('checkbox')
  const marks = options.locator('svg')
  await drag(marks.first(), marks.nth(2), 1, 600)
  expect(await options.evaluateAll(all => all.map(option => option.ariaChecked))).toEqual(['true', 'true', 'false', 'false'])
})

it('keeps the consultant filter even if the list of consultants can no longer be loaded', async () => {
  const page = await openBook('13600002104')
  await tap(page, '临时分组')
  const guide = page.getByRole('dialog', { name: /设置|最近/ })
  await guide.click()
  await guide.click()
  await tap(page, '销售顾问')
  await page.getByRole('dialog', { name: '批量选择' }).click()
  await topPage(page).getByRole('checkbox', { name: '许静宜' }).click()
  await tap(page, '确认')
  await tap(page, '完成')
  await page.getByRole('dialog', { name: '置顶临时分组' }).click()
  await page.route('**/consultant/authorized-users*', route => route.fulfill(refusal))
  await tap(page, '临时分组')
  await topPage(page).getByRole('button', { name: '销售顾问', description: '许静宜' }).waitFor()
})

it('finds customers by name or phone, and loads more files than fit on the screen', async () => {
  const page = await openBook()
  const name = (await customers(page).first().locator('.text-16.font-semibold').first().textContent())!.trim()
  await tap(page, '搜索')
  const field = topPage(page).getByRole('dialog').locator('input')
  await field.fill(` ${name} `)
  await field.press('Enter')
  await topPage(page).getByRole('heading', { name: '来访客户' }).waitFor()
  const results = topPage(page).getByRole('dialog').getByRole('article')
  await results.first().waitFor()
  const phone = /\d{4}(?=\D|$)/.exec((await results.first().textContent())!.replace(/^.*?\*{4}/, ''))![0]
  await field.fill(phone)
  await field.press('Enter')
  await results.filter({ hasText: name }).first().waitFor()
  // The files do not wait for a request that is lost.
  await page.route('**/customer/list*', () => {}, { times: 1 })
  await field.fill('晨会')
  await field.press('Enter')
  await topPage(page).getByText('在知识库中搜索更多').waitFor()
  await page.route('**/customer/list*', route => route.fulfill({ json: { code: '1', msg: '服务器开小差了' } }), { times: 1 })
  await field.fill('晨会录音')
  await field.press('Enter')
  await topPage(page).getByText('服务器开小差了，点击重试').waitFor()
  // The first ten results fit on the screen. The app must load more without a scroll.
  await tap(page, '在知识库中搜索更多')
  await expect.poll(() => topPage(page).getByText(/^晨会录音 /).count()).toBeGreaterThan(PAGE)
  await field.fill('查无此人')
  await field.press('Enter')
  await topPage(page).getByRole('tab', { name: '客户' }).click()
  await topPage(page).getByText('暂无数据').waitFor()
})

it('follows a customer after a long press, and changes nothing if the server refuses', async () => {
  const page = await openBook('13600002104')
  const row = customers(page).filter({ hasNot: page.getByRole('img', { name: /无效|提醒/ }) }).first()
  const phone = (await row.getByText('****').textContent())!.trim()
  const same = customers(page).filter({ hasText: phone })
  // An Android phone would drag the picture out of the page, and end the touch.
  const isPulled = await row.locator('img').first().evaluate(face => face.dispatchEvent(new DragEvent('dragstart', { bubbles: true, cancelable: true })))
  expect(isPulled).toBe(false)

  await page.route('**/customer/customer/follow?*', route => route.fulfill(refusal), { times: 1 })
  // The app can't find out whether the customer already has a shortcut.
  expectErrors('net::ERR_FAILED')
  await page.route('**/config:pre*', route => route.abort(), { times: 1 })
  await longPress(row)
  await topPage(page).getByRole('button', { name: '添加置顶入口' }).waitFor()
  await tap(page, '关注客户')
  await toast(page, '稍后再试')
  await longPress(row)
  await tap(page, '关注客户')
  await toast(page, '操作成功')
  await same.getByRole('img', { name: '关注' }).waitFor()

  await tab(page, '关注').click()
  await longPress(same)
  expect(await topPage(page).getByRole('button', { name: '置为无效' }).isDisabled()).toBe(true)
  await tap(page, '取消关注')
  await topPage(page).getByText('暂无数据').waitFor()
  await expect.poll(() => countOf(page, '关注')).toBe(0)
})

it('shows both ratings of a customer when they differ, and no longer shows a field that the user hides', async () => {
  const page = await openBook()
  const { intent, aiIntent, phone } = known.find(({ consultantId, estateId, valid, intent, aiIntent }) => consultantId === '101' && estateId === '501' && valid && intent && aiIntent && intent !== aiIntent)!
  const row = customers(page).filter({ hasText: `${phone.slice(0, 3)}****${phone.slice(-4)}` })
  await expect.poll(async () => {
    await customers(page).last().scrollIntoViewIfNeeded()
    return row.count()
  }).toBe(1)
  await row.getByRole('button', { name: `${intent}级` }).click()
  const ratings = page.getByRole('dialog', { name: '客户评级' })
  await ratings.getByText(/级$/).last().waitFor()
  expect(await ratings.getByText(/^[A-E]级$/).allInnerTexts()).toEqual([intent, intent, aiIntent].map(level => `${level}级`))
  await ratings.getByRole('button', { name: '知道了' }).click()

  for (const name of ['客户分组', '编辑客户卡片', '隐藏人工评级', '隐藏AI评级', '隐藏购房目的'])
    await tap(page, name)
  // The user closes the drawer before the server has answered.
  const answer = await holdRequests(page, '**/list-page/config*')
  await tap(page, '保存')
  await page.goBack()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await answer()
  await expect.poll(() => customers(page).getByText(/^(?:[A-E]级|购房目的)$/).count()).toBe(0)
})

it('renames a shortcut, removes it, and hides a group', async () => {
  const page = await openBook()
  const shortcut = (name: string) => topPage(page).getByRole('button', { name: new RegExp(`\\d ${name}$`) })
  const edit = async (name: string, what: string) => {
    await longPress(shortcut(name))
    await tap(page, what)
  }
  await edit('关注学区', '重命名')
  expect(await topPage(page).getByPlaceholder('请输入入口名称').inputValue()).toBe('关注学区')
  await topPage(page).getByPlaceholder('请输入入口名称').fill('学区')
  await tap(page, '确定')
  await edit('学区', '取消置顶')
  await shortcut('学区').waitFor({ state: 'detached' })

  await tap(page, '客户分组')
  await tap(page, '编辑分组')
  // The user closes the drawer before the server has answered.
  await page.route('**/customer-group/config*', async (route) => {
    await page.waitForTimeout(1000)
    await route.continue()
  })
  await tap(page, '移除近一周动态')
  await page.goBack()
  await tab(page, '近一周动态').waitFor({ state: 'detached' })
})

it('moves the shortcut that the user drags, even if the list is read again meanwhile', async () => {
  const page = await openBook()
  for (const name of ['客户分组', '编辑分组', '添加置顶', /^近一周动态/])
    await tap(page, name)
  const shortcuts = topPage(page).getByRole('button', { name: /^取消置顶/ })
  await shortcuts.getByText('近一周动态').waitFor()
  const [removed, ...others] = await shortcuts.allInnerTexts()
  const answer = await holdRequests(page, '**/page-config/config?*')
  await tap(page, `取消置顶${removed}`)
  const handles = topPage(page).locator('.handle')
  const dragged = drag(handles.nth(others.length), handles.first(), 1, 1000)
  await topPage(page).locator('.sortable-chosen').waitFor()
  await answer()
  await dragged
  await expect.poll(() => shortcuts.allInnerTexts()).toEqual(['近一周动态', ...others.slice(0, -1)])
})

it('keeps the scroll position on return to the customer list, and shows updated data', async () => {
  const page = await openBook('13600002104')
  const row = customers(page).nth(7)
  await row.scrollIntoViewIfNeeded()
  const same = customers(page).filter({ hasText: (await row.getByText('****').textContent())!.trim() })
  const placeOf = async () => Math.round((await same.boundingBox())!.y)
  const place = await placeOf()

  // While the user looks at another page, a colleague renames all customers.
  await tap(page, 'AI助理')
  await waitForTopPage(page, '/plapp-resources/ai/robot')
  await page.route('**/customer/customer/list?*', async (route) => {
    const reply = await (await route.fetch()).json()
    reply.data.content.forEach((row: { cusName: string }) => row.cusName = `改${row.cusName}`)
    await route.fulfill({ json: reply })
  })
  await page.goBack()
  await same.getByText(/^改/).waitFor()
  expect(await placeOf()).toBe(place)
})

it('saves a changed group, rejects incomplete fields, and deletes the group', async () => {
  const page = await openBook('13600002104')
  await tab(page, '高意向待签约').click()
  await customers(page).first().waitFor()
  await tap(page, '客户分组')
  await tap(page, '编辑分组')
  await tap(page, '编辑高意向待签约')
  await waitForTopPage(page, '/plapp-customer/edit/index')
  const name = topPage(page).getByPlaceholder('请输入分组名称')
  await expect.poll(() => name.inputValue()).toBe('高意向待签约')
  await name.fill('')
  await tap(page, '保存')
  await toast(page, '分组名称不能为空')
  await name.fill('重点')
  await topPage(page).getByLabel('服务分下限').fill('90')
  await tap(page, '保存')
  await toast(page, '请完善区间')
  await topPage(page).getByLabel('服务分上限').fill('150')
  await tap(page, '保存')
  await waitForTopPage(page, book)
  await tap(page, '编辑重点')
  const most = topPage(page).getByLabel('服务分上限')
  await expect.poll(() => most.inputValue()).toBe('100')
  await most.tap()
  await page.keyboard.type('95')
  expect(await most.inputValue()).toBe('95')
  await tap(page, '删除分组')
  await page.getByRole('button', { name: '确定删除' }).click()
  await waitForTopPage(page, book)
  await expect.poll(() => tab(page, '重点').count()).toBe(0)
  expect(await tab(page, '全部').getAttribute('aria-selected')).toBe('true')
})

it('removes a customer from a group when the customer no longer matches it', async () => {
  const page = await openBook()
  await tab(page, '提醒').click()
  await expect.poll(() => countOf(page, '提醒')).toBeGreaterThan(0)
  const count = await countOf(page, '提醒')
  const phone = (await customers(page).first().getByText('****').textContent())!.trim()
  const row = customers(page).filter({ hasText: phone })
  await longPress(row)
  await tap(page, '置为无效')
  await row.waitFor({ state: 'detached' })
  await expect.poll(() => countOf(page, '提醒')).toBe(count - 1)
})
