import type { Page } from 'playwright-core'
import { afterEach, expect, it, vi } from 'vitest'
import { recordings } from '../server/recordings/recordings'
import { partnerLink } from '../server/sharing/shares'
import { expectErrors, goTo, holdRequests, openApp, openSignedIn, useApp, waitForTopPage } from './app'

useApp()
afterEach(() => void vi.useRealTimers())

const LIST = '/plapp-aicard/resouce/index'
const SHARES = '/plapp-aicard/voiceShareList/index'
const manager = '13600002104'
const colleague = '13600002106'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: typeof name === 'string' })
const cards = (page: Page) => page.locator(`[data-path="${LIST}"] article`)

it('filters the recordings, discards filters that were not confirmed, and opens a recording', async () => {
  const page = await openSignedIn(LIST, manager)
  await cards(page).first().waitFor()
  await button(page, '全部录音状态').click()
  await button(page, '无效录音').click()
  const invalid = recordings.filter(({ estateId, hasValid }) => estateId === '501' && !hasValid)
  await expect.poll(() => cards(page).getByText('无效', { exact: true }).count()).toBe(Math.min(10, invalid.length))
  expect(await cards(page).getByText('有效', { exact: true }).count()).toBe(0)

  await button(page, '全部筛选').click()
  await button(page, '有效录音').click()
  await page.locator(`[data-path="${LIST}"] .bg-black\\/50`).click({ position: { x: 100, y: 600 } })
  await button(page, '无效录音').waitFor()

  await button(page, '全部主销').click()
  await button(page, '更多').click()
  await button(page, '销售一组').click()
  await button(page, '确定').click()
  await button(page, '全部主销').waitFor({ state: 'detached' })

  await button(page, '全部筛选').click()
  await button(page, '重置').click()
  await button(page, '确定').click()
  await cards(page).first().getByRole('heading').click()
  await waitForTopPage(page, '/plapp-aicard/resouce/detail')
})

it('marks a recording invalid only with a reason', async () => {
  const page = await openSignedIn(LIST)
  await cards(page).first().getByText('有效', { exact: true }).click()
  await button(page, '无效录音').click()
  await button(page, '确定').click()
  await page.getByText('请输入备注').waitFor()
  const reason = page.getByPlaceholder('请输入备注')
  await reason.fill('客户没来')
  await reason.press('Enter')
  expect(await reason.inputValue()).toBe('客户没来')
  await button(page, '声音模糊').click()
  // The user closes the sheet before the server has answered.
  const answer = await holdRequests(page, '**/audio/edit/valid*')
  await button(page, '确定').click()
  await page.goBack()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await answer()
  await cards(page).first().getByText('无效', { exact: true }).waitFor()
})

it('binds a recording to a visit, then to two customers received together', async () => {
  const page = await openSignedIn(LIST)
  const card = cards(page).filter({ hasText: '10:30:00' }).first()
  const visits = page.getByRole('checkbox')
  await card.getByText('去绑定').click()
  await button(page, '确定关联').click()
  await page.getByText('请选择', { exact: true }).waitFor()
  const customer = (await visits.first().locator('.font-semibold').first().textContent())!.trim()
  await visits.first().click()
  await button(page, '确定关联').click()
  await button(page, '确定绑定并开始分析').click()
  await page.getByText('操作成功').waitFor()

  await card.getByText(customer).click()
  await page.getByText('更换来访单').waitFor()
  await page.getByRole('tab', { name: '已关联录音' }).click()
  const bound = page.getByRole('checkbox', { checked: true })
  await bound.filter({ hasText: customer }).waitFor()
  expect(await bound.count()).toBe(1)
  await page.getByRole('tab', { name: '未关联录音' }).click()
  await visits.first().click()
  await button(page, '确定关联').click()
  await button(page, '确认').click()
  await button(page, '确定绑定并开始分析').click()
  await card.getByText('来访组录音').waitFor()
  expect(await card.getByText(customer).count()).toBe(1)
})

it('asks for confirmation before it binds a recording to two visits at once', async () => {
  const page = await openSignedIn(LIST)
  await cards(page).getByText('去绑定').first().click()
  await page.getByRole('checkbox').first().click()
  await page.getByRole('checkbox').nth(1).click()
  await button(page, '确定关联').click()
  const question = page.getByRole('dialog', { name: '是否确认绑定' })
  await question.waitFor()
  await page.mouse.click(10, 10)
  await question.getByRole('button', { name: '确定' }).click()
  await page.getByText('操作成功').waitFor()
})

/** Creates a share of 33 seconds of a recording, but does not send it yet. */
async function saveShare(page: Page, reason: string): Promise<void> {
  await button(page, 'begin').click()
  await page.getByRole('textbox', { name: '分享理由' }).fill(reason)
  await button(page, '确定').click()
  await page.getByText(`“${reason}”`).waitFor()
}
async function shareStretch(reason: string): Promise<Page> {
  const page = await openApp('gallery.html#/ShareFlow', { permissions: ['clipboard-read', 'clipboard-write'] })
  await saveShare(page, reason)
  return page
}

it('shares an excerpt with a colleague, and shows the sender that the colleague has listened', async () => {
  const sender = await shareStretch('学区这样讲')
  await button(sender, '分享给好友').click()
  await sender.getByText('顾文博').waitFor()
  await button(sender, '确认').click()
  await sender.getByText('未选择分享对象').waitFor()
  await sender.getByPlaceholder('请输入内容').fill('小曼')
  await sender.getByPlaceholder('请输入内容').press('Enter')
  await sender.getByText('顾文博').waitFor({ state: 'detached' })
  await sender.getByText('罗小曼').click()
  await button(sender, '确认').click()
  await sender.getByText('分享成功').waitFor()

  const page = await openSignedIn(SHARES, colleague)
  await page.getByRole('tab', { name: '分享给我的' }).click()
  const share = page.locator('article', { hasText: '学区这样讲' })
  await share.getByLabel('未读').waitFor()
  await share.getByText('陈婉清的分享').click()
  const sentence = page.locator('article', { hasText: '走路十分钟' })
  await sentence.getByText('00:00:26').waitFor()
  await button(page, '1.0x').click()
  await button(page, '2.0x').click()
  await page.locator('[data-path$="details"] [inert]').waitFor({ state: 'detached' })
  await Promise.all([page.waitForRequest(/share\/case\/record.*type=2/), sentence.locator('p').click()])
  expect(await page.evaluate(() => navigator.mediaSession.metadata?.title)).toBeTruthy()

  const owner = await openSignedIn(SHARES)
  await owner.locator('article', { hasText: '学区这样讲' }).getByRole('button', { name: '浏览记录' }).click()
  await owner.getByRole('tab', { name: '收听量' }).click()
  await expect.poll(() => owner.locator('section', { hasText: '已查看' }).last().textContent()).toMatch(/罗小曼\s*1次/)
})

it('renders only the visible part of a list of thousands of colleagues', async () => {
  const page = await shareStretch('学区这样讲')
  const colleagues = Array.from({ length: 3000 }, (_, at) => ({ userId: String(at), userName: `员工${at}` }))
  await page.route('**/organization/user/Info/list*', route => route.fulfill({ json: { code: '0', data: colleagues } }))
  await button(page, '分享给好友').click()
  await page.getByText('员工0', { exact: true }).waitFor()
  expect(await page.getByText(/^员工/).count()).toBeLessThan(50)
})

it('lets an outsider hear only the shared excerpt, until the link expires', async () => {
  const sender = await shareStretch('给客户听听')
  await button(sender, '复制链接').click()
  await sender.getByText('复制成功').waitFor()
  const link = await sender.evaluate(() => navigator.clipboard.readText())
  expect(new URL(link).origin).toBe(new URL(sender.url()).origin)

  const page = await openApp()
  await page.goto(link)
  await page.getByText('给客户听听').waitFor()
  await button(page, '播放').click()
  await page.getByText('00:02', { exact: true }).waitFor()
  const token = page.url().split('token=')[1]!
  const ask = (path: string) => page.evaluate(async path => (await (await fetch(`/ai-voice${path}`)).json()).code, path)
  const { id, other } = await sender.evaluate(async (token) => {
    const headers = { 'X-Auth-Token': JSON.parse(localStorage._FTR_PL_TOKEN) }
    const shared = await (await fetch(`/ai-voice/out/share/case/find/token?token=${token}`)).json()
    const mine = await (await fetch('/ai-voice/app/share/case/page', { method: 'POST', headers, body: JSON.stringify({ page: 1, size: 10, type: 1 }) })).json()
    return { id: shared.data.id, other: mine.data.content.find((row: any) => row.caseShareRecordId !== shared.data.id).caseShareRecordId }
  }, token)
  const paths = [`/out/share/case/info?caseShareRecordId=${id}&token=${token}`, `/out/share/case/info?caseShareRecordId=${other}&token=${token}`, `/out/share/case/info?caseShareRecordId=${id}`, `/open-api/page/audio-info?audioId=2001&token=${token}`]
  expect(await Promise.all(paths.map(ask))).toEqual(['0', '1', '1', '1'])

  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 8 * 86400000 })
  await page.reload()
  await page.getByText('链接已失效，请到系统中查看').waitFor()
})

it('copies the link of the current excerpt, even if the link of an earlier one arrives later', async () => {
  const page = await shareStretch('先听这段')
  const short = '**/shorturl/create*'
  const answer = await holdRequests(page, short, 1)
  const shareAnother = async (reason: string) => {
    await page.getByRole('dialog', { name: '分享', exact: true }).getByLabel('关闭').click()
    await saveShare(page, reason)
  }
  await Promise.all([page.waitForRequest(short), shareAnother('不是这段')])
  await Promise.all([page.waitForResponse(short), shareAnother('就是这段')])
  await answer()
  await button(page, '复制链接').click()
  await page.getByText('复制成功').waitFor()
  await page.goto(await page.evaluate(() => navigator.clipboard.readText()))
  await page.getByText('就是这段').waitFor()
})

it('plays a shared recording without a login, even if the server does not send its length', async () => {
  const page = await openApp()
  const info = /page\/audio-info/
  await page.route(info, async (route) => {
    const reply = await (await route.fetch()).json()
    delete reply.data.shareInfo.shareCaseTime
    await route.fulfill({ json: reply })
  })
  expectErrors('net::ERR_FAILED')
  await page.route(info, route => route.abort(), { times: 1 })
  await goTo(page, `/plapp-aicard/resouce/out-voice?${new URLSearchParams(partnerLink)}`)
  await button(page, /点击重试/).click()
  await button(page, '播放').click()
  await page.getByText('00:01', { exact: true }).waitFor()
})
