import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { services } from '@/api/services'
import { expectErrors, goTo, openApp, openSignedIn, useApp, waitForTopPage } from './app'
import { signIn } from './signIn'
import { drag } from './touch'

useApp()

const HOME = '/plapp-resources/resources/index'
const LIBRARY = '/plapp-resources/resources/projectLib'
const SHARE = '/plapp-resources/shares/files'

const topPage = (page: Page) => page.locator('[data-path]:not([inert])')
const file = (page: Page, name: string | RegExp) => topPage(page).getByRole('listitem').filter({ hasText: name })

it('opens folders from the list, the path and the folder tree', async () => {
  const page = await openSignedIn(HOME)
  await page.getByRole('button', { name: '项目知识库' }).click()
  await waitForTopPage(page, LIBRARY)
  for (const folder of ['户型资料', '高层', '108㎡三房'])
    await file(page, folder).click()
  const path = topPage(page).getByRole('navigation')
  await expect.poll(() => path.textContent()).toBe('全部资源...高层108㎡三房')
  await path.getByText('高层').click()
  await file(page, '128㎡四房').waitFor()
  expect(await path.textContent()).toBe('全部资源户型资料高层')

  await page.getByRole('button', { name: '目录结构' }).click()
  await page.getByRole('button', { name: '展开' }).last().click()
  await page.getByText('晨会录音', { exact: true }).click()
  await expect.poll(() => path.textContent()).toBe('全部资源销售培训晨会录音')
  await expect.poll(async () => {
    await file(page, '晨会录音').last().scrollIntoViewIfNeeded()
    return file(page, '晨会录音').count()
  }).toBe(25)
  await page.getByText('没有更多了').waitFor()
})

it('opens each kind of file, lists it as recently opened, and refuses unsafe files', async () => {
  const page = await openSignedIn(LIBRARY)
  await file(page, '竞品对比').click()
  await page.getByText('风险文件，无法预览').waitFor()
  await file(page, '一期交付标准').click()
  await page.getByText('文件已删除，无法预览').waitFor()

  const text = page.waitForEvent('popup')
  await file(page, '购房答疑手册').click()
  expect(await (await text).locator('body').textContent()).toContain('首付最低多少')

  await page.route('**/camera.mp4', route => route.abort('internetdisconnected'), { times: 1 })
  await file(page, '项目介绍').click()
  await file(page, '沙盘区讲解实拍').click()
  await page.getByText('点击重试').click()
  await expect.poll(() => page.locator('video').evaluate((film: HTMLVideoElement) => film.currentTime)).toBeGreaterThan(0)
  await page.goBack()

  await page.getByRole('button', { name: '搜索' }).click()
  await page.getByPlaceholder('仅限搜索当前项目知识库').fill(' 优秀 ')
  await page.keyboard.press('Enter')
  await page.route('**/speech.mp3', route => route.abort('internetdisconnected'), { times: 1 })
  await file(page, '优秀接待案例').click()
  await waitForTopPage(page, '/plapp-resources/resources/previewMedia')
  await page.getByText('音频加载异常').waitFor()
  await page.getByRole('button', { name: '播放' }).click()
  await page.getByText('03:01').waitFor()
  await page.getByText('00:01').waitFor()

  await page.evaluate(address => void (location.hash = address), HOME)
  await page.getByRole('tab', { name: '最近访问' }).click()
  await expect.poll(() => file(page, /./).first().textContent()).toContain('优秀接待案例')
  for (let time = 1; time <= 2; time++) {
    await file(page, '区位交通图').click()
    await page.locator('.picture-viewer img').first().waitFor()
    await page.keyboard.press('Escape')
    await page.locator('.picture-viewer').waitFor({ state: 'hidden' })
  }
})

it('shows shared files without a login, but no other files', async () => {
  const page = await openApp(`#${SHARE}?id=yunqi-plans`)
  await page.getByText('陈婉清分享').waitFor()
  for (const folder of ['高层', '108㎡三房'])
    await file(page, folder).click()
  await file(page, '108㎡三房讲解').waitFor()
  await topPage(page).getByRole('navigation').getByText('全部资源').click()
  await file(page, '洋房').click()
  await file(page, '143㎡四房户型图').click()
  // When the browser opens the picture alone, it also asks for a page icon, which doesn't exist.
  expectErrors('status of 404')
  await page.waitForURL('**/floor-plan.svg')

  const ask = async (path: string) => {
    const answer = await page.request.get(new URL(`${services.RESOURCES}/shares/yunqi-plans/files${path}`, page.url()).href)
    return answer.json()
  }
  const outside = await Promise.all(['?dirId=9001', '/9002'].map(ask))
  expect(outside.map(({ code, data }) => [code, data])).toEqual([['1', null], ['1', null]])
})

it('draws only the files near the screen when thousands were shared', async () => {
  const files = Array.from({ length: 2000 }, (_, at) => ({ id: String(at), name: `户型图${at}.svg`, type: 'picture' }))
  const page = await openApp()
  await page.route('**/shares/yunqi-plans/files*', route => route.fulfill({ json: { code: '0', data: { files } } }))
  await page.evaluate(address => void (location.hash = address), `${SHARE}?id=yunqi-plans`)
  await file(page, '户型图0.svg').waitFor()
  expect(await file(page, '户型图').count()).toBeLessThan(50)
})

it('loads the file list again on retry', async () => {
  const page = await openSignedIn()
  await page.route(`**${services.RESOURCES}/files/list*`, route => route.fulfill({ json: { code: '1', msg: '服务器开小差了', data: null } }), { times: 1 })
  await page.evaluate(address => void (location.hash = address), LIBRARY)
  await page.getByText('点击重试').click()
  await file(page, '购房答疑手册').waitFor()
})

it('explains an empty library once a day', async () => {
  const page = await openSignedIn(HOME, '13600002111')
  await page.getByText('知道了').click()
  await page.reload()
  await page.getByText('暂无数据').waitFor()
  expect(await page.getByText('知道了').count()).toBe(0)
})

async function ask(page: Page, text: string) {
  await page.getByLabel('问题').fill(text)
  await page.keyboard.press('Enter')
}

it('answers questions with pictures and sources, and accepts feedback on the answer', async () => {
  const page = await openSignedIn(HOME)
  await page.getByRole('button', { name: 'AI助理' }).click()
  await page.getByRole('button', { name: '108㎡三房有什么卖点' }).click()
  await page.getByText('努力思考中').waitFor()
  await ask(page, '太快了')
  await page.getByText('发送太过频繁，请稍后').waitFor()
  expect(await page.getByLabel('问题').inputValue()).toBe('太快了')

  await page.getByText('客厅带阳台').waitFor()
  expect(await page.locator('.rich-text img').evaluate((image: HTMLImageElement) => image.decode().then(() => image.naturalWidth > 0))).toBe(true)
  await page.locator('.rich-text img').click()
  const picture = page.locator('.picture-viewer img').first()
  await drag(picture, picture, 0, 700)
  expectErrors('404')
  await page.route(/svg/, route => route.fulfill({ status: 404 }), { times: 1 })
  await page.getByRole('button', { name: '保存图片' }).click()
  await page.getByText('保存失败').waitFor()
  await page.goBack() // closes the picture
  await page.getByText('查看更多').click()
  await page.getByText('内容引用').click()
  await topPage(page).getByText('108㎡三房讲解.txt').waitFor()
  await page.getByRole('button', { name: '有帮助', exact: true }).click()
  await page.getByText('已反馈').waitFor()
  expect(await page.getByRole('button', { name: '有帮助', exact: true }).getAttribute('aria-pressed')).toBe('true')

  await page.getByRole('button', { name: '重新生成' }).click()
  await page.getByText('努力思考中').waitFor()
  await page.getByText('努力思考中').waitFor({ state: 'detached' })
  expect(await page.locator('.rich-text').count()).toBe(1)
})

it('keeps a question whose answer failed, and reopens earlier conversations', async () => {
  const page = await openSignedIn(HOME, '13600002102')
  await page.getByRole('button', { name: 'AI助理' }).click()
  await page.getByText('你好，我读过').waitFor()
  await page.route(`**${services.AIAGENT}/chat/sse*`, route => route.fulfill({ json: { code: '1', msg: '智能体繁忙', data: null } }), { times: 1 })
  await ask(page, '接待流程是什么？')
  await page.getByText('智能体繁忙').waitFor()
  await page.getByText('努力思考中').waitFor({ state: 'detached' })
  await ask(page, '[1] 接待流程')
  await page.getByText('沙盘讲解').waitFor()
  expect(await page.getByLabel('问题').inputValue()).toBe('')
  expect(await page.locator('.bg-brand-pale').allTextContents()).toEqual(['接待流程是什么？', '[1] 接待流程'])

  await page.getByRole('button', { name: '新对话', exact: true }).click()
  await page.getByRole('button', { name: '开启新对话' }).click()
  await page.getByText('已切换至新会话').waitFor()
  expect(await page.getByText('沙盘讲解').count()).toBe(0)
  await page.getByRole('button', { name: '新对话', exact: true }).click()
  await page.getByRole('button', { name: '查看历史会话' }).click()
  await file(page, '[1] 接待流程').getByRole('button').click()
  await page.getByText('上拉查看历史对话').waitFor()
  // Most users pull in the middle of the page, which is still empty.
  await drag(page.locator('.van-pull-refresh'), page.getByLabel('问题'))
  await page.getByText('沙盘讲解').waitFor()
})

it('shows the newest question when the earlier questions about a recording are loaded', async () => {
  const page = await openSignedIn()
  const asked = Array.from({ length: 30 }, (_, at) => ({ chatRecordId: at, direct: 1, content: `第${at + 1}问`, time: '2026-05-01 09:00:00' }))
  await page.route('**/ai/chat/list*', route => route.fulfill({ json: { code: '0', data: asked } }))
  await goTo(page, '/plapp-aicard/robot/index?id=2001')
  await drag(page.getByText('上拉查看历史对话'), page.getByLabel('问题'))
  await expect.poll(async () => (await page.getByText('第30问').boundingBox())?.y).toBeLessThan(800)
  await ask(page, '首付预算')
  await page.getByText('客户在录音里提').waitFor()
})

it('lets the user select a phone number with the mouse without opening the customer', async () => {
  const page = await openApp('', { hasTouch: false, isMobile: false })
  await signIn(page)
  await waitForTopPage(page, '/plapp-customer/customer/index')
  await goTo(page, '/plapp-resources/ai/robot')
  await page.getByRole('button', { name: '最近四周来访的客户有哪些' }).click()
  await topPage(page).getByText(/^1\/\d/).waitFor()
  expect(await topPage(page).getByText(/\*{4}/).count()).toBe(5)
  const { x, y, width } = (await topPage(page).getByText(/\*{4}/).first().boundingBox())!
  await page.mouse.move(x + 1, y + 8)
  await page.mouse.down()
  await page.mouse.move(x + width - 1, y + 8, { steps: 5 })
  await page.mouse.up()
  expect(await page.evaluate(() => getSelection()!.toString())).toMatch(/^\d{3}\*{4}\d{4}$/)
  await page.waitForTimeout(500)
  await waitForTopPage(page, '/plapp-resources/ai/robot')
})

it('accepts spoken questions about one customer, then switches to all customers', async () => {
  const page = await openSignedIn('/plapp-resources/ai/robot')
  await page.getByText('Hi，我是你的客户小助理').waitFor()
  await page.evaluate(() => localStorage.setItem('AiAgentStore', JSON.stringify({ module: 'customer', bizId: '11003' })))
  await page.reload()
  await page.getByText('当前会话仅针对该客户').waitFor()
  await page.getByRole('button', { name: '语音' }).click()
  const hold = page.getByRole('button', { name: '按住说话' })
  const speak = async (up: number) => {
    await hold.hover()
    await page.mouse.down()
    await page.getByText('松开发送 上滑取消').waitFor()
    await page.waitForTimeout(1500)
    const { x, y } = (await page.getByText('松开发送 上滑取消').boundingBox())!
    await page.mouse.move(x + 20, y + 10 - up)
    await page.mouse.up()
  }
  await speak(80)
  await hold.waitFor()
  expect(await page.locator('.bg-brand-pale').count()).toBe(0)
  await speak(0)
  await page.getByText(/最近\d+天|没有相关文档/).waitFor()

  await page.getByText('切换至所有客户').click()
  await page.getByText('当前会话仅针对该客户').waitFor({ state: 'detached' })
  await page.getByText('Hi，我是你的客户小助理').waitFor()
  expect(await page.locator('.bg-brand-pale').count()).toBe(0)
})
