import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { services } from '@/api/services'
import { expectErrors, goTo, holdRequests, openApp, openSignedIn, topPage, useApp, waitForTopPage } from './app'
import { signIn } from './signIn'
import { drag } from './touch'

useApp()

const LIBRARY = '/plapp-resources/resources/index'

async function ask(page: Page, text: string) {
  await page.getByLabel('问题').fill(text)
  await page.keyboard.press('Enter')
}

it('answers questions with pictures and sources, and accepts feedback on the answer', async () => {
  const page = await openSignedIn(LIBRARY)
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
  const page = await openSignedIn(LIBRARY, '13600002102')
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
  const answer = await holdRequests(page, `**${services.AIAGENT}/chat?*`, 1)
  await page.getByRole('button', { name: '开启新对话' }).click()
  // A question would still go to the old conversation.
  await expect(page.getByLabel('问题').click({ timeout: 500 })).rejects.toThrow('Timeout')
  await answer()
  await page.getByText('已切换至新会话').waitFor()
  expect(await page.getByText('沙盘讲解').count()).toBe(0)
  await page.getByRole('button', { name: '新对话', exact: true }).click()
  await page.getByRole('button', { name: '查看历史会话' }).click()
  await topPage(page).getByRole('listitem').filter({ hasText: '[1] 接待流程' }).getByRole('button').click()
  await page.getByText('上拉查看历史对话').waitFor()
  // Most users pull in the middle of the page, which is still empty.
  await drag(page.locator('.van-pull-refresh'), page.getByLabel('问题'))
  await page.getByText('沙盘讲解').waitFor()
})

it('shows all figures of an answer', async () => {
  const page = await openSignedIn(LIBRARY)
  await page.getByRole('button', { name: 'AI助理' }).click()
  await page.getByText('你好，我读过').waitFor()
  const contextData = [
    { type: 'bi', subType: 'table', data: [{ 顾问: '陈婉清', 成交: null }, { 顾问: '沈立', 成交: 3 }] },
    { type: 'bi', subType: 'bar', data: [Object.fromEntries([...'甲乙丙丁戊己庚辛'].map(name => [`顾问${name}`, 1]))] },
  ]
  await page.route(`**${services.AIAGENT}/chat/sse*`, route => route.fulfill({ json: { code: '0', data: { contextId: '1', context: '', contextData } } }))
  await ask(page, '每位顾问成交了几组？')
  await page.getByRole('columnheader', { name: '成交' }).waitFor()
  await expect.poll(() => page.locator('svg text', { hasText: '顾问' }).count()).toBe(8)
})

it('shows the newest question when the earlier questions about a recording are loaded', async () => {
  const page = await openSignedIn()
  const questions = Array.from({ length: 30 }, (_, at) => ({ chatRecordId: at, direct: 1, content: `第${at + 1}问`, time: '2026-05-01 09:00:00' }))
  await page.route('**/ai/chat/list*', route => route.fulfill({ json: { code: '0', data: questions } }))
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
  const open = await holdRequests(page, '**/chat/open*', 1)
  await page.reload()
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
  // What the user says before the conversation has opened is not lost.
  await speak(0)
  await expect.poll(() => page.getByLabel('问题', { exact: true }).inputValue()).not.toBe('')
  await open()
  await page.getByText('当前会话仅针对该客户').waitFor()
  await page.getByRole('button', { name: '语音' }).click()
  await speak(80)
  await hold.waitFor()
  expect(await page.locator('.bg-brand-pale').count()).toBe(0)
  await speak(0)
  await page.getByText(/最近\d+天|没有相关文档/).waitFor()

  await page.getByText('切换至所有客户').click()
  await page.getByText('当前会话仅针对该客户').waitFor({ state: 'detached' })
  await page.getByText('Hi，我是你的客户小助理').waitFor()
  expect(await page.locator('.bg-brand-pale').count()).toBe(0)
  await page.getByRole('button', { name: '来访', exact: true }).dblclick({ delay: 60 })
  await expect.poll(() => page.locator('.bg-brand-pale').allTextContents()).toEqual(['来访'])
})
