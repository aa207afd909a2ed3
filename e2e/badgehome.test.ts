import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { sleep } from '@/utils/pace'
import { fillOrder, goTo, holdRequests, openSignedIn, setLocked, topPage, useApp, waitForTopPage } from './app'
import { drag } from './touch'

useApp()

const home = '/plapp-aicard/aiCard/cardList'
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/** The rows of the list, by the phone numbers on them. */
const rows = (page: Page) => page.getByText(/^1\d\d\*{4}\d{4}$/)
const total = async (page: Page) => Number(await page.locator('header', { has: page.getByRole('tab', { name: '来访客户' }) }).locator('span').textContent())

it('filters the visits, and shows how many were found', async () => {
  const page = await openSignedIn(home)
  await rows(page).first().waitFor()
  const allCount = await total(page)
  await button(page, '全部意向').click()
  await button(page, 'C').click()
  await expect.poll(() => total(page)).toBeLessThan(allCount)
  const count = await total(page)
  expect(count).toBeGreaterThan(0)
  await rows(page).first().hover()
  await expect.poll(async () => {
    await page.mouse.wheel(0, 5000)
    return rows(page).count()
  }).toBe(count)
  expect(await page.getByText(/^[A-E]级$/).allInnerTexts()).toEqual(Array.from({ length: count }).fill('C级'))

  // The panel with all filters refuses an impossible range. If the user then goes back, its choices don't count.
  await page.getByLabel('全部筛选').last().click()
  await button(page, '特殊来访').click()
  await page.getByLabel('最低').first().fill('90')
  // Taps the edge of the field, behind the unit: the field must take the cursor there, too.
  await page.getByLabel('最高').first().tap({ position: { x: 160, y: 18 } })
  await page.keyboard.type('10')
  // Some keyboards make the window smaller.
  await page.setViewportSize({ width: 375, height: 500 })
  await expect.poll(async () => (await button(page, '确定').boundingBox())!.y).toBeLessThan(450)
  await page.setViewportSize({ width: 375, height: 812 })
  await button(page, '确定').click()
  await page.getByText('请填写正确的执行率区间').waitFor()
  await page.goBack()
  await button(page, '确定').waitFor({ state: 'detached' })
  expect(await total(page)).toBe(count)
  await page.getByLabel('全部筛选').last().click()
  await button(page, '自定义').click()
  await button(page, '重置').click()
  await page.getByText('开始日期').waitFor({ state: 'detached' })
  await button(page, '确定').click()
  await expect.poll(() => total(page)).toBe(allCount)
})

it('shows the new status of a visit in the list and among search results when the user comes back', async () => {
  const page = await openSignedIn(home, '13600002104')
  const card = page.getByRole('link').filter({ has: rows(page) }).first()
  await card.click()
  await page.getByRole('button', { name: /^来访状态/ }).click()
  await button(page, '拿资料').click()
  await button(page, '提交反馈').click()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await page.goBack()
  await card.getByText('特殊', { exact: true }).waitFor()

  await button(page, '搜索').click()
  await page.getByPlaceholder(/^请输入手机号/).fill('1')
  // The visits, which stand above all other results, are found last.
  await page.route('**/app/visit/page*', route => sleep(1000).then(() => route.continue()), { times: 1 })
  await page.keyboard.press('Enter')
  const found = page.getByRole('dialog').getByRole('link').first()
  await found.click()
  await page.getByRole('button', { name: /^成交状态/ }).click()
  await button(page, '签约').click()
  await button(page, '提交').click()
  await page.getByRole('button', { name: /^成交状态.*签约/ }).waitFor()
  await page.goBack()
  await found.getByText('签约').waitFor()
})

it('clears the tag filter when the filter for its tag group is reset', async () => {
  const page = await openSignedIn(home)
  await page.getByRole('tab', { name: '客户档案' }).click()
  const choose = async (filter: string, choice: string) => {
    await button(page, filter).click()
    await button(page, choice).click()
    await button(page, '确定').click()
  }
  await choose('全部标签组', '购房预算')
  await rows(page).first().waitFor()
  const allCount = await total(page)
  await choose('全部标签点', '600万以上')
  await expect.poll(() => total(page)).toBeLessThan(allCount)
  await choose('购房预算', '重置')
  await expect.poll(() => total(page)).toBe(allCount)
})

it('shows new functions and hides removed ones when the user\'s rights have changed', async () => {
  const page = await openSignedIn(home)
  await button(page, '录音文件').waitFor()
  await page.route('**/ai-voice/permission*', route => route.fulfill({ json: { code: '0', data: ['app:av:dashboard'] } }))
  await page.reload()
  await button(page, '管理驾驶舱').waitFor()
  expect(await button(page, '录音文件').count()).toBe(0)
  await rows(page).first().waitFor({ state: 'detached' })
})

it('tells a user who has locked the phone at once that the reception could not be started', async () => {
  const page = await openSignedIn(home)
  await page.getByLabel('开始接待').waitFor()
  await page.route('**/visit-audio-running*', route => sleep(500).then(() => route.fulfill({ json: { code: '1' } })))
  await page.getByLabel('开始接待').click()
  await setLocked(page, true)
  await page.waitForTimeout(3000)
  await setLocked(page, false)
  await page.getByText('网络开小差～').waitFor()
  await page.getByText('网络开小差～').waitFor({ state: 'detached' })
})

it('records a reception with the badge, and lists the new recording', async () => {
  const page = await openSignedIn(home)
  const waiting = page.getByText(/^来访录音/)
  await waiting.first().waitFor()
  const before = await waiting.count()
  // The second half of a double tap must not end the reception that the first half has begun.
  await page.getByLabel('开始接待').dblclick({ delay: 150 })
  await page.getByText('00:00:02').waitFor()

  await page.reload()
  await page.getByRole('status').getByText('接待中').waitFor()
  await page.getByLabel('结束接待').click()
  await expect.poll(() => waiting.count()).toBe(before + 1)
  await page.getByText('正在同步录音').first().click()
  await page.getByText('当前网络已连接，录音正在同步').waitFor()
  await page.getByLabel('关闭').click()

  // The first tap removes a recording, and the next one moves up. The second half of a double tap must not remove that, too.
  await page.getByLabel('忽略').first().dblclick({ delay: 100 })
  await expect.poll(() => waiting.count()).toBe(before)
  await page.waitForTimeout(500)
  expect(await waiting.count()).toBe(before)
  await page.getByText('忽略全部').click()
  await waiting.first().waitFor({ state: 'detached' })
})

/** The buttons replace each other, so a tap that comes too soon would count as the second half of a double tap. */
async function tapLater(page: Page, name: string): Promise<void> {
  await page.getByLabel(name).waitFor()
  await page.locator('.second-tap').waitFor({ state: 'detached' })
  await page.getByLabel(name).click()
}

it('shows why a recording could not start, and lets the user try again', async () => {
  const page = await openSignedIn(home)
  await page.route('**/start-visit-audio*', route => route.fulfill({ json: { code: '1', msg: '您还没有绑定工牌', data: null } }))
  await page.getByLabel('开始接待').click()
  await page.getByText('开启录音失败').waitFor()
  await page.getByText('您还没有绑定工牌').waitFor()
  await page.unroute('**/start-visit-audio*')
  await button(page, '重新开始接待').click()
  await page.getByText('接待中').waitFor()
  await tapLater(page, '结束接待')
  await page.getByLabel('开始接待').waitFor()
})

it('controls an offline badge over Bluetooth, and says if Bluetooth is off or not allowed', async () => {
  const page = await openSignedIn(home, '13600002105')
  const tap = (name: string) => tapLater(page, name)
  const connected = page.getByText('当前蓝牙已连接')
  await connected.waitFor()
  // The user opens the badge page before the phone has a network again.
  const menu = page.getByRole('navigation')
  await menu.getByText('消息').click()
  await waitForTopPage(page, '/pages/message/index')
  // The app disconnects the badge only after the badge has answered.
  await page.evaluate(() => new Promise(resolve => setTimeout(resolve, 500)))
  await page.context().setOffline(true)
  await menu.getByText('工牌').click()
  await page.getByText('工牌已离线').waitFor()
  await page.context().setOffline(false)
  await connected.waitFor()
  await tap('开始接待')
  await page.getByText('接待中').waitFor()
  await tap('结束接待')
  await page.getByText('暂未同步录音').waitFor()

  await page.evaluate(() => void (globalThis.badgeFault = 'bluetoothOff'))
  await tap('开始接待')
  await page.getByText('手机蓝牙未开启').waitFor()

  await page.evaluate(() => void (globalThis.badgeFault = 'bluetoothRefused'))
  await page.goBack()
  await menu.getByText('消息').click()
  await menu.getByText('工牌').click()
  await page.getByText('选择“蓝牙“并允许本应用使用蓝牙功能').waitFor()
})

it('finds the badge after a failed request, and hides recordings that were ignored on another page', async () => {
  const page = await openSignedIn(home, '13600002102')
  await page.route('**/device/provide*', route => route.fulfill({ json: { code: '500', msg: '', data: null } }), { times: 1 })
  await page.reload()
  await page.getByText('当前蓝牙已连接').waitFor()
  const waiting = page.getByText(/^来访录音/)
  await waiting.first().waitFor()

  const list = '/plapp-aicard/aiCard/virtual-visit-list-zizoda'
  await goTo(page, list)
  await waitForTopPage(page, list)
  const recordings = topPage(page).getByText(/^来访录音/)
  await recordings.first().waitFor()
  const count = await recordings.count()
  await topPage(page).getByLabel('忽略').first().click()
  await expect.poll(() => recordings.count()).toBe(count - 1)
  await page.reload()
  await expect.poll(() => recordings.count()).toBe(count - 1)
  await topPage(page).getByText('忽略全部').last().click()
  await page.getByText('暂无数据').waitFor()
  await page.goBack()
  await waiting.first().waitFor({ state: 'detached' })
})

it('keeps the button for a new visit order above the tab bar after dragging and resizing', async () => {
  const page = await openSignedIn(home)
  const add = button(page, '创建来访单')
  await drag(add, page.getByRole('navigation').getByText('更多'))
  await add.click({ trial: true })
  await page.setViewportSize({ width: 320, height: 420 })
  await add.click({ trial: true })
})

it('keeps recording with the phone while offline and on other pages, and uploads the recording', async () => {
  const page = await openSignedIn(home)
  await page.waitForLoadState('networkidle')
  await page.context().grantPermissions(['microphone'])
  await page.context().setOffline(true)
  await page.getByText('手机录音').click()
  await page.getByLabel('开始录音').dblclick({ delay: 150 })
  await page.getByRole('status').getByText('正在录音').waitFor()
  // The browser asks before it closes the window, because the recording would be lost.
  page.close({ runBeforeUnload: true })
  await (await page.waitForEvent('dialog')).dismiss()
  await page.context().setOffline(false)
  // The floating recorder is hidden while a panel or a menu is open.
  await page.setViewportSize({ width: 375, height: 667 })
  await page.getByLabel('全部筛选').click()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await page.getByRole('navigation').getByText('更多').click()
  await page.getByRole('dialog').getByText('通讯录').click()
  await waitForTopPage(page, '/pages/addressBook/index')
  await page.getByText('手机录音中').click()
  await page.getByLabel('结束录音').click()
  await page.getByText('上传成功').waitFor()
})

it('warns if a recording can be neither stored nor uploaded, and asks before the page closes', async () => {
  const page = await openSignedIn(home)
  await page.waitForLoadState('networkidle')
  await page.context().grantPermissions(['microphone'])
  await page.evaluate(() => {
    indexedDB.open = () => {
      throw new DOMException('', 'QuotaExceededError')
    }
  })
  await page.getByText('手机录音').click()
  await page.getByLabel('开始录音').click()
  await page.getByText('正在录音').waitFor()
  await page.context().setOffline(true)
  await page.getByLabel('结束录音').click()
  await page.getByText('录音未能存入手机，上传完成前请勿关闭应用').waitFor()
  page.close({ runBeforeUnload: true })
  await (await page.waitForEvent('dialog')).dismiss()
})

it('lets the user reach the settings on a small screen when the microphone is not allowed', async () => {
  const page = await openSignedIn(home)
  await page.setViewportSize({ width: 375, height: 667 })
  // Grants only this permission, so that the browser refuses all others.
  await page.context().grantPermissions(['geolocation'])
  await page.evaluate(() => void (navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', 'NotAllowedError'))))
  await page.getByText('手机录音').click()
  await page.getByLabel('开始录音').click()
  await page.getByRole('button', { name: '去设置' }).click()
})

it('finds customers by phone number and recordings by a spoken word', async () => {
  // For other users, a recording may arrive during the test. It would change the number of results.
  const page = await openSignedIn(home, '13600002105')
  const phone = await rows(page).first().textContent()
  await page.getByLabel('搜索').first().click()
  const field = page.getByPlaceholder('请输入手机号/姓名/录音关键词')
  await field.fill(phone!.slice(-4))
  await field.press('Enter')
  const panel = page.getByRole('dialog')
  await panel.getByRole('heading', { name: '来访客户' }).waitFor()
  await panel.getByRole('heading', { name: '客户档案' }).waitFor()
  // The other results do not wait for a request that is lost.
  await page.route('**/app/visit/page*', () => {}, { times: 1 })
  await field.fill('地铁')
  await field.press('Enter')
  const said = panel.locator('header', { hasText: '录音文本' })
  const passage = await said.textContent()
  await panel.getByText('查看更多录音文本').click()
  expect(await panel.locator('mark').first().textContent()).toBe('地铁')

  // When the search panel is closed, its filters are gone.
  await panel.getByRole('button', { name: '全部', exact: true }).click()
  await panel.getByRole('button', { name: '今日' }).click()
  await panel.getByRole('button', { name: '取消' }).click()
  await page.getByLabel('搜索').first().click()
  await field.fill('地铁')
  await field.press('Enter')
  expect(await said.textContent()).toBe(passage)
})

it('keeps the list that the user has chosen when a visit order is created later', async () => {
  const page = await openSignedIn(home)
  await button(page, '创建来访单').click()
  await fillOrder(page, '在途客户', '13911115555')
  const answer = await holdRequests(page, '**/app/visit?*', 1)
  await Promise.all([page.waitForRequest('**/app/visit?*'), button(page, '创建').click()])
  await page.goBack()
  const customers = page.getByRole('tab', { name: '客户档案' })
  await customers.click()
  await answer()
  await topPage(page).getByText('在途客户').waitFor()
  expect(await customers.getAttribute('aria-selected')).toBe('true')
})
