import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { sleep } from '@/utils/pace'
import { button, expectErrors, goTo, holdRequests, openSignedIn, topPage, useApp, waitForTopPage } from './app'

useApp()

const folder = '/plapp-aicard/aiCard'
const wearer = '13600002102'
const query = '?deviceNo=M2260300121&estateId=501&source=device&hasRefreshPage=false'

const tap = (page: Page, name: string) => button(page, name).click()
const seen = (page: Page, text: string) => page.getByText(text, { exact: true }).locator('visible=true').first()
const fault = (page: Page, name?: typeof globalThis.badgeFault) => page.evaluate(name => void (globalThis.badgeFault = name), name)

/** Badges take some seconds to answer, so the browser's clock is moved on. */
async function wait(page: Page, text: string) {
  await expect.poll(async () => {
    await page.clock.runFor(1000)
    return seen(page, text).isVisible()
  }, { timeout: 40000, interval: 20, message: text }).toBe(true)
}

async function open(address: string, who = wearer) {
  const page = await openSignedIn(undefined, who)
  await page.clock.install()
  await goTo(page, address)
  await waitForTopPage(page, address.split('?')[0]!)
  return page
}

async function addNetwork(page: Page, name: string, password: string) {
  await page.getByPlaceholder('请输入WIFI名称').fill(name)
  await page.getByPlaceholder('请输入WIFI密码').fill(password)
  await tap(page, '确定')
}

it('connects a new badge to the user\'s own Wi-Fi, and reports it to the server', async () => {
  const page = await open(`${folder}/ml-card-discovery${query}`)
  await page.evaluate(() => history.back())
  await fault(page, 'outOfRange')
  await tap(page, '立即配置')
  await waitForTopPage(page, `${folder}/ml-card-config`)
  await wait(page, '未连接成功')
  await fault(page)
  await tap(page, '刷新状态')
  await wait(page, '已连接工牌')
  await tap(page, '下一步：为工牌联网')
  await tap(page, '选择其它WIFI')
  await wait(page, 'Wanqing-Phone')

  await tap(page, '新增WIFI')
  await addNetwork(page, '前台', 'wanqing0516')
  await seen(page, '名称仅支持1-32位英文、数字及部分字符\'!@?._-#%^*~,:"><()').waitFor()
  await addNetwork(page, 'Wanqing-Phone', 'wanqing0516')
  await page.locator('section section', { hasText: '我的WIFI' }).getByRole('button', { name: 'Wanqing-Phone' }).click()
  await seen(page, '我的WIFI 1').waitFor()
  const told = page.waitForResponse(/init-status/)
  // The second tap of a double tap lands on a button that goes back to the choice of networks. It must be ignored.
  await page.getByRole('dialog').getByRole('button', { name: '发送WIFI到工牌' }).dblclick()
  await wait(page, '设备已连接成功')
  await seen(page, 'Wanqing-Phone').waitFor()
  expect(await (await told).json()).toMatchObject({ code: '0' })

  await tap(page, '查看设备')
  await wait(page, '在线')
  await seen(page, '联网状态').click()
  await wait(page, '当前连接')
  expect(await topPage(page).getByRole('button', { name: 'Wanqing-Phone 当前连接' }).count()).toBe(1)
})

it('keeps the form for a new network open when the list of saved networks arrives', async () => {
  const page = await open(`${folder}/ml-card-config${query}`)
  await wait(page, '已连接工牌')
  const release = await holdRequests(page, '**/device/user-config*')
  await tap(page, '下一步：为工牌联网')
  await tap(page, '新增WIFI')
  await page.getByPlaceholder('请输入WIFI名称').fill('Home')
  await release()
  await page.locator('section section', { hasText: '我的WIFI' }).getByText('Sales-Hall-5G').waitFor()
  expect(await page.getByRole('dialog').count()).toBe(1)
})

it.each(['outOfRange', 'restart'] as const)('shows an error if the connection to the badge is lost (%s), and lets the user retry', async (name) => {
  const page = await open(`${folder}/device-connect-status${query}`)
  await wait(page, '刷新')
  await fault(page, name)
  await tap(page, 'Showroom-2F 已断开')
  await tap(page, '立即发送')
  await wait(page, '发送WIFI帐号密码至工牌设备失败')
  await fault(page)
  await tap(page, '重试')
  await wait(page, '当前连接')
  await page.getByRole('button', { name: 'Showroom-2F 当前连接' }).waitFor()
})

it('reports a finished Wi-Fi set-up to the server even if the user leaves during the restart', async () => {
  const page = await open(`${folder}/device-connect-status${query}`)
  await wait(page, '刷新')
  await tap(page, 'Showroom-2F 已断开')
  await tap(page, '立即发送')
  await wait(page, '设备重启中')
  await tap(page, '稍后发送')
  let isTold = false
  page.on('request', request => isTold ||= request.url().includes('init-status'))
  await tap(page, '返回')
  await expect.poll(async () => {
    await page.clock.runFor(1000)
    return isTold
  }, { timeout: 40000, interval: 20 }).toBe(true)
})

it('says when the Wi-Fi password is wrong, and lets the user correct it', async () => {
  const page = await open(`${folder}/device-connect-status${query}`)
  await wait(page, '刷新')
  await tap(page, 'Showroom-2F 已断开')
  await tap(page, '立即发送')
  await wait(page, '当前连接')
  await tap(page, '新增')
  await addNetwork(page, 'Sales-Hall', 'wrong-one')
  await page.getByLabel('编辑Sales-Hall').waitFor()
  await tap(page, 'Sales-Hall 已断开')
  await tap(page, '立即发送')
  await wait(page, 'WIFI密码验证错误')
  await tap(page, '稍后发送')
  // The badge has left its earlier network to connect to the new one.
  await wait(page, '已断开')
  expect(await seen(page, '当前连接').count()).toBe(0)

  // A network that could not be loaded can't be saved. What the user types stays, even if the stored password arrives later.
  await page.route('**/user-config*', async (route) => {
    await sleep(600)
    await route.continue()
  }, { times: 1 })
  await page.route('**/user-config*', route => route.fulfill({ json: { code: '1', msg: '稍后再试', data: null } }), { times: 1 })
  await tap(page, '编辑Sales-Hall')
  await seen(page, '稍后再试').waitFor()
  expect(await seen(page, '保存配置').count()).toBe(0)
  await tap(page, '点击重试')
  await page.getByPlaceholder('请输入WIFI密码').click()
  await page.keyboard.type('welcome2026')
  await page.waitForTimeout(800)
  expect(await page.getByPlaceholder('请输入WIFI密码').inputValue()).toBe('welcome2026')
  // The badge gets the new password even if the user sends it before the list has been read again.
  await holdRequests(page, '**/user-config*')
  await page.route('**/user-config*', route => route.continue(), { times: 3 })
  await tap(page, '保存配置')
  await seen(page, '保存成功').waitFor()
  await tap(page, '返回')
  await waitForTopPage(page, `${folder}/device-connect-status`)
  await tap(page, 'Sales-Hall 已断开')
  await tap(page, '立即发送')
  await wait(page, '当前连接')
})

it('keeps both networks if the second is added before the first is saved', async () => {
  const page = await open(`${folder}/device-connect-status${query}`)
  await wait(page, '刷新')
  const arrival = await holdRequests(page, '**/device/user-config*', 1)
  await tap(page, '新增')
  await addNetwork(page, 'Home', 'welcome2026')
  await tap(page, '刷新')
  await tap(page, '新增')
  await addNetwork(page, 'Office', 'welcome2026')
  await arrival()
  await page.getByLabel('编辑Home').waitFor()
  await page.getByLabel('编辑Office').waitFor()

  await tap(page, '编辑Home')
  await tap(page, '移除此网络')
  await seen(page, '移除成功').waitFor()
  await page.getByLabel('编辑Home').waitFor({ state: 'detached' })
  await page.getByLabel('编辑Office').waitFor()
})

it('lists a new network once, even if the answer was lost and the user adds it again', async () => {
  const page = await open(`${folder}/device-connect-status${query}`)
  await wait(page, '刷新')
  expectErrors('net::ERR_FAILED')
  let isLost = false
  await page.route(/device\/user-config/, async (route) => {
    if (isLost || route.request().method() === 'GET')
      return route.continue()
    isLost = true
    await route.fetch()
    await route.abort()
  })
  await tap(page, '新增')
  await addNetwork(page, 'Garage', 'welcome2026')
  await seen(page, '网络开小差～').waitFor()
  await tap(page, '新增')
  await addNetwork(page, 'Garage', 'welcome2026')
  await page.getByLabel('编辑Garage').first().waitFor()
  expect(await page.getByLabel('编辑Garage').count()).toBe(1)
})

it('does not overwrite the saved networks when they could not be read', async () => {
  const page = await open(`${folder}/device-connect-status${query}`)
  const saved: string[] = []
  await page.route(/device\/user-config/, (route) => {
    if (route.request().method() === 'POST')
      saved.push(route.request().postData()!)
    return route.fulfill({ json: { code: '0', data: { projectConfig: '', personalConfig: '{"wifiList":[{"na' } } })
  })
  await tap(page, '新增')
  await addNetwork(page, 'Showroom-2F', '')
  await seen(page, 'WIFI列表读取失败').waitFor()
  expect(saved).toEqual([])
})

it('asks before it deletes the data on a badge, and lets the user retry after a failure', async () => {
  const page = await open(`${folder}/devices`, '13600002085')
  await page.getByLabel('清除所有数据').click()
  await fault(page, 'outOfRange')
  await page.getByRole('button', { name: '清除所有数据' }).nth(1).click()
  await wait(page, '蓝牙连接失败')
  await fault(page)
  await tap(page, '重试')
  await wait(page, '重置成功')
})

it('changes a setting on several badges at once, and shows how many failed', async () => {
  const page = await open('/pages/bleDemo/batchBleCard')
  await tap(page, '搜索蓝牙')
  await wait(page, 'M2260300130')
  for (const name of ['M2260300117', 'M2260300130'])
    await page.getByRole('checkbox', { name }).click()
  await tap(page, '设置灯光隐藏')
  await wait(page, '设置成功')
  await tap(page, '确认')
  await fault(page, 'outOfRange')
  await tap(page, '设置灯光可见')
  await wait(page, '设置成功0台；失败2台')
})
