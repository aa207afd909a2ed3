import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { goTo, holdRequests, openSignedIn, topPage, useApp, waitForTopPage } from './app'

useApp()

const chen = '13600002085'
const zhou = '13600002102'
const xu = '13600002103'
const manager = '13600002104'
const luo = '13600002106'
const LIST = '/pages/message/index'
const CHAT = '/pages/messageChat/index'
const BOOK = '/pages/addressBook/index'

const tap = (page: Page, name: string, role: 'button' | 'checkbox' = 'button') => topPage(page).getByRole(role, { name }).first().click()
const headed = (page: Page, title: string) => topPage(page).getByRole('heading', { level: 1, name: title, exact: true }).waitFor()

async function search(page: Page, field: string, text: string) {
  await topPage(page).getByPlaceholder(field).fill(text)
  await topPage(page).getByPlaceholder(field).press('Enter')
}

it('finds a colleague through the departments and by phone, and writes to them', async () => {
  const [page, theirs] = await Promise.all([openSignedIn(BOOK, chen), openSignedIn(LIST, xu)])
  await tap(page, '营销中心')
  await topPage(page).getByRole('button', { name: '云栖江湾销售一组' }).dblclick({ delay: 100 })
  const release = await holdRequests(page, '**/contacts/user/info*')
  await tap(page, '许静宜')
  await tap(page, '部门')
  expect(await page.getByText('部门信息不存在').count()).toBe(0)
  await release()
  await topPage(page).getByText('13600002103').waitFor()
  await tap(page, '发消息')
  await headed(page, '许静宜')
  await page.getByLabel('消息', { exact: true }).fill('下午的客户到了')
  await page.keyboard.press('Enter')
  await theirs.getByText('下午的客户到了').waitFor()

  for (const path of ['/pages/addressBook/userDetail', '/pages/addressBook/addressDetail', BOOK]) {
    await page.goBack()
    await waitForTopPage(page, path)
  }
  await tap(page, '搜索')
  await search(page, '请输入手机号或姓名', '+86 136-0000-2102')
  await topPage(page).getByText('联系人 1').waitFor()
  expect(await topPage(page).getByText('13600002102', { exact: true }).getAttribute('class')).toContain('text-brand')
  await tap(page, '周启航')
  await tap(page, '发消息')
  await headed(page, '周启航')
})

it('creates a group with members from departments and search, and shows it to them immediately', async () => {
  const [mine, theirs] = await Promise.all([openSignedIn(LIST, chen), openSignedIn(LIST, zhou)])
  await topPage(mine).getByRole('alert').getByRole('button', { name: '关闭' }).dblclick({ delay: 100 })
  await tap(mine, '创建群聊')
  await search(mine, '搜索成员', '沈立')
  await tap(mine, '沈立', 'checkbox')
  await tap(mine, '清空')
  await topPage(mine).getByRole('button', { name: '下级' }).nth(1).click()
  await tap(mine, '下级')
  await tap(mine, '周启航', 'checkbox')
  await tap(mine, '许静宜', 'checkbox')
  await topPage(mine).getByText('已选：3').waitFor()
  await topPage(mine).getByRole('button', { name: '创建', exact: true }).click()
  await waitForTopPage(mine, CHAT)
  await headed(mine, '沈立周启航陈的群聊')
  await theirs.getByText('沈立周启航陈的群聊').waitFor()
})

it('draws only the colleagues near the screen when thousands are found', async () => {
  const page = await openSignedIn(BOOK)
  const users = Array.from({ length: 3000 }, (_, at) => ({ id: String(at), name: `员工${at}`, phone: '13800001111' }))
  await page.route('**/contacts/search*', route => route.fulfill({ json: { code: '0', data: { users } } }))
  const people = topPage(page).getByText(/^员工/)
  await tap(page, '搜索')
  await search(page, '请输入手机号或姓名', '138')
  await topPage(page).getByText('联系人 3000').waitFor()
  await people.first().waitFor()
  expect(await people.count()).toBeLessThan(50)

  await goTo(page, LIST)
  await tap(page, '创建群聊')
  await search(page, '搜索成员', '138')
  await people.first().waitFor()
  expect(await people.count()).toBeLessThan(50)
})

it('renames a group and keeps its picture, adds a member, and leaves the group', async () => {
  const [mine, theirs] = await Promise.all([openSignedIn(`${CHAT}?type=GROUP&chatId=701`, manager), openSignedIn(LIST, luo)])
  await tap(mine, '更多')
  await tap(mine, '云栖江湾销售一组')
  await topPage(mine).getByLabel('群名称', { exact: true }).fill('周末看房接待群')
  await tap(mine, '保存')
  await topPage(mine).getByRole('button', { name: '周末看房接待群' }).waitFor()

  await tap(mine, '添加成员')
  await search(mine, '搜索成员', '罗小曼')
  await tap(mine, '罗小曼', 'checkbox')
  await topPage(mine).getByRole('button', { name: '添加', exact: true }).click()
  await topPage(mine).getByRole('button', { name: '群成员 5' }).waitFor()
  const row = theirs.getByRole('listitem').filter({ hasText: '周末看房接待群' })
  await row.waitFor()
  expect(await row.locator('img').getAttribute('src')).toContain('group.svg')
  await row.click()
  await headed(theirs, '周末看房接待群')
  await tap(theirs, '更多')
  await topPage(theirs).getByRole('button', { name: '群成员 5' }).waitFor()

  await mine.goBack()
  await headed(mine, '周末看房接待群')
  await topPage(mine).getByText('罗小曼 加入了群组').waitFor()
  await tap(mine, '更多')
  await tap(mine, '退出群聊')
  await mine.getByRole('button', { name: '确定' }).click()
  await waitForTopPage(mine, LIST)
  await mine.getByText('接待助手').waitFor()
  expect(await mine.getByText('周末看房接待群').count()).toBe(0)
  await topPage(theirs).getByRole('button', { name: '群成员 4' }).waitFor()
  await theirs.goBack()
  await waitForTopPage(theirs, CHAT)
  await theirs.goBack()
  await row.getByText('周启明 退出了群组').waitFor()
})

it('keeps a long existing group name, but shortens a newly typed one', async () => {
  const page = await openSignedIn('/pages/messageChat/groupSetting?groupID=702', manager)
  const name = '云栖江湾二期周末节假日来访接待保障与样板间调度协同群'
  await tap(page, name)
  const field = topPage(page).getByLabel('群名称', { exact: true })
  expect(await field.inputValue()).toBe(name)
  await tap(page, '保存')
  await field.waitFor({ state: 'detached' })
  await tap(page, name)
  await field.fill(name.slice(1))
  expect(await field.inputValue()).toBe(name.slice(1, 10))
})

it('shows an error if the departments cannot be loaded, and loads them on retry', async () => {
  const page = await openSignedIn()
  await page.route('**/staff-tree*', route => route.fulfill({ json: { code: '1', msg: '通讯录维护中', data: null } }), { times: 1 })
  await goTo(page, '/pages/addressBook/addressDetail?id=unknown')
  await topPage(page).getByText('通讯录维护中').waitFor()
  await tap(page, '点击重试')
  await headed(page, '禾景置业有限公司')
  await tap(page, '云栖江湾三期筹备组')
  await headed(page, '云栖江湾三期筹备组')
  await topPage(page).getByText('暂无数据').waitFor()
})

it('shows on every page that there is no network, and loads the page on retry', async () => {
  const page = await openSignedIn(undefined, chen)
  // Opens a page as a tap in the app does. If the address were typed, the app would check the login first.
  const open = async (address: string) => {
    await page.evaluate(address => void (globalThis as any).ftr.tools.redirectTab(address), address)
    await waitForTopPage(page, address.split('?')[0]!)
  }
  const pages = {
    [`${CHAT}?type=GROUP&chatId=701`]: '收到，我去大门口接',
    '/pages/messageChat/groupSetting?groupID=701': '退出群聊',
    '/pages/messageChat/searchUserList?groupID=701&memberCount=4': '周启航',
    '/pages/addressBook/userDetail?userId=103': '13600002103',
    '/pages/estateSwitch/index': '江岸城建',
    '/pl-base/pages/tenantInfo/index': 'HJ-0301',
    '/pl-base/pages/login/agreement': '欢迎使用 Sonvera',
    '/plapp-resources/resources/projectLib': '购房答疑手册',
  }
  // Opens each page once, because a browser must have loaded its code before the network is switched off.
  for (const address of Object.keys(pages))
    await open(address)
  for (const [address, content] of Object.entries(pages)) {
    await page.context().setOffline(true)
    await open(address)
    await topPage(page).getByText('暂无网络').waitFor()
    await page.context().setOffline(false)
    // The chat may have loaded by itself before the tap.
    await topPage(page).getByText('点击重试').click({ timeout: 1000 }).catch(() => {})
    await topPage(page).getByText(content).first().waitFor()
  }
})

it('does not show employees of another company', async () => {
  const page = await openSignedIn('/pages/addressBook/userDetail?userId=112', chen)
  await topPage(page).getByText('通讯录中没有该员工').waitFor()
  expect(await topPage(page).getByRole('button', { name: '发消息' }).count()).toBe(0)
})
