import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { confirmSheet, expectErrors, goTo, holdRequests, openApp, openSignedIn, setLocked, useApp, waitForTopPage } from './app'
import { demo } from './browser'

useApp()

const DETAIL = '/plapp-aicard/resouce/detail'
const MANAGER = '13600002104'
const openRecording = (query: string, phone?: string) => openSignedIn(`${DETAIL}?${query}`, phone)
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const sentence = (page: Page, text: string) => page.locator('article', { hasText: text })
const clock = (page: Page, text: string) => page.locator('footer b', { hasText: text }).waitFor()
/** The queries of all requests to `path` from now on, in order. */
function recordRequests(page: Page, path: string): string[] {
  const calls: string[] = []
  page.on('request', request => request.url().includes(path) && calls.push(decodeURIComponent(new URL(request.url()).search.replace(/[?&]_t=\d+/, ''))))
  return calls
}

it('plays from a tapped sentence, highlights the text, and reports the listener only once', async () => {
  const page = await openRecording('id=2001')
  const reports = recordRequests(page, '/audio/record')
  const heard = () => reports.filter(query => query.includes('type=2')).length
  await button(page, '播放').click()
  await sentence(page, '欢迎来到云栖江湾').locator('[aria-current=true]').waitFor()
  await sentence(page, '欢迎来到云栖江湾').getByText('陈婉清', { exact: true }).waitFor()
  await sentence(page, '学区已经确定了吗').locator('p').click()
  await sentence(page, '学区已经确定了吗').locator('[aria-current=true]').waitFor()
  await clock(page, '00:34')
  await button(page, '1.0x').click()
  await button(page, '2.0x').click()
  await page.locator('footer').getByText('2.0x').waitFor()
  expect(heard()).toBe(0)
  await button(page, '暂停').click()
  await button(page, '播放').click()
  for (const _ of Array.from({ length: 6 }))
    await button(page, '前进15秒').click()
  await expect.poll(heard).toBe(1)
  await page.getByText('登记意向').waitFor({ state: 'detached' })
  await button(page, '定位').click()
  await page.locator('[aria-current=true]').waitFor()
})

it('reports a recording as heard, even if it ends slightly before its stated length', async () => {
  const page = await openSignedIn()
  await page.route('**/audio/detail/**', async (route) => {
    const { data, ...answer } = await (await route.fetch()).json()
    await route.fulfill({ json: { ...answer, data: { ...data, duration: data.duration + 300 } } })
  })
  await goTo(page, `${DETAIL}?id=2008`)
  const listened = page.waitForRequest(/audio\/record.*type=2/)
  await sentence(page, '朋友推荐的').locator('p').click()
  await listened
})

it('stays silent at the passage if the phone was locked before the recording had loaded', async () => {
  const page = await openSignedIn()
  const sounds = recordRequests(page, '/files/speech')
  const detail = '**/audio/detail/**'
  const arrive = await holdRequests(page, detail)
  await Promise.all([page.waitForRequest(detail), goTo(page, `${DETAIL}?id=2001&startTime=34000`)])
  await waitForTopPage(page, DETAIL)
  await setLocked(page, true)
  await arrive()
  await clock(page, '00:34')
  expect(sounds).toEqual([])
  await setLocked(page, false)
  await button(page, '播放').click()
  await clock(page, '00:35')
})

it('leaves the lock screen each time a recording fails to load', async () => {
  const page = await openRecording('id=2001')
  expectErrors('net::ERR_FAILED')
  await page.route('**/files/speech.mp3*', route => route.abort())
  const lockScreen = () => page.evaluate(() => navigator.mediaSession.playbackState)
  for (const _ of ['first try', 'second try']) {
    await button(page, '播放').click()
    await expect.poll(lockScreen).toBe('playing')
    await expect.poll(lockScreen).toBe('none')
  }
})

it('finds the exact search text and talk points, and lets the user rate a talk point', async () => {
  const page = await openRecording('id=21030&onSearchKey=学')
  await page.getByText(/^1 \/ \d+$/).waitFor()
  await page.locator('mark', { hasText: '学' }).waitFor()
  await button(page, '取消').click()
  await button(page, '搜索').click()
  await page.getByPlaceholder('关键词搜索').fill('.')
  await page.getByPlaceholder('关键词搜索').press('Enter')
  await page.getByText('0 / 0', { exact: true }).waitFor()
  await button(page, '取消').click()

  await button(page, '话术点').click()
  await page.getByRole('button', { name: /^教育配套/ }).click()
  await button(page, '标注').click()
  await button(page, '赞').click()
  await button(page, '完成').click()
  await button(page, '已标注').waitFor()
})

it('steps through a list of recordings, and keeps the current one if the next is refused', async () => {
  const page = await openRecording('id=2004,2001,2003')
  await page.getByText('录音(3)').waitFor()
  expect(await button(page, '上一条').isDisabled()).toBe(true)
  await button(page, '播放').click()
  await clock(page, '00:02')
  await button(page, '下一条').click()
  await page.getByText('沈嘉禾 首访接待').waitFor()
  await clock(page, '00:00')
  await button(page, '下一条').click()
  await page.getByText('没有查看该录音的权限').waitFor()
  await page.getByText('沈嘉禾 首访接待').waitFor()
  await button(page, '上一条').click()
  await page.getByText('周末开放日').waitFor()
})

it('shows a recording before the server returns the previous and next ones', async () => {
  const page = await openSignedIn()
  const answer = await holdRequests(page, '**/audio/preNext*')
  await goTo(page, '/plapp-aicard/resouce/detail?id=2001')
  await sentence(page, '自己住。孩子明年上小学').waitFor()
  await answer()
  await button(page, '下一条').waitFor()
})

it('adds a comment with a mention to a sentence, and keeps the text if the server refuses', async () => {
  const page = await openRecording('id=2001')
  const line = sentence(page, '自己住。孩子明年上小学')
  await line.getByRole('button', { name: '评论' }).click()
  const field = page.getByPlaceholder('发现接待中的不足之处')
  await field.fill('好'.repeat(300))
  await page.getByText('最多输入200个字符').waitFor()
  await field.fill('')
  await field.pressSequentially('问得好@')
  await button(page, '周启明').click()
  await button(page, '确认').click()
  await expect.poll(() => field.inputValue()).toBe('@周启明 问得好')
  await page.route('**/commentary/save*', route => route.fulfill({ json: { code: '1', msg: '暂不能评论', data: null } }), { times: 1 })
  await button(page, '发送').click()
  await page.getByText('暂不能评论').waitFor()
  // The refused comment is still there, but only under the sentence that it is about.
  for (const [remarked, words] of [[page, ''], [line, '@周启明 问得好']] as const) {
    await button(page, '关闭').click()
    await remarked.getByRole('button', { name: '评论' }).first().click()
    await expect.poll(() => field.inputValue()).toBe(words)
  }
  const answer = await holdRequests(page, '**/commentary/save*', 1)
  await button(page, '发送').click()
  await field.press('End')
  await field.pressSequentially('，再问预算')
  await answer()
  await page.getByText('评论成功').waitFor()
  await expect.poll(() => field.inputValue()).toBe('，再问预算')
  await field.fill('')
  await page.getByRole('article').filter({ hasText: '@周启明问得好' }).getByText('客户2').waitFor()
  // A half-written reply is also kept with the sentence that it is about.
  for (const begin of [() => button(page, '回复').click(), () => button(page, '取消引用').waitFor()]) {
    await button(page, '关闭').click()
    await button(page, '评论').first().click()
    await begin()
    await field.pressSequentially('好')
  }
  await field.fill('')
  await button(page, '回复').dblclick({ delay: 60 })
  await expect.poll(() => field.inputValue()).toBe('@陈婉清 ')
  await button(page, '关闭').click()
  await button(page, '评论').first().click()
  await expect.poll(() => field.inputValue()).toBe('')
  await page.getByText('原文').click()
  await line.locator('[aria-current=true]').waitFor()
  await expect.poll(() => line.getByRole('button', { name: '评论' }).textContent()).toBe('1')

  // While one comment is still being sent, the user closes the sheet, opens it again and writes the next one.
  const reopen = async () => {
    await button(page, '关闭').click()
    await page.getByRole('button', { name: '评论' }).first().click()
  }
  await page.getByRole('button', { name: '评论' }).first().click()
  await field.fill('语速太快')
  const late = await holdRequests(page, '**/commentary/save*', 1)
  await Promise.all([page.waitForRequest('**/commentary/save*'), button(page, '发送').click()])
  await reopen()
  await field.fill('再问预算')
  await late()
  await page.getByText('评论成功').waitFor()
  await reopen()
  await expect.poll(() => field.inputValue()).toBe('再问预算')
})

it('adds selected sentences to the script centre, if the user has the right', async () => {
  const visitor = await openRecording('id=2001')
  await button(visitor, '加入说辞').waitFor()
  await visitor.route('**/ai-voice/permission*', route => route.fulfill({ json: { code: '0', data: ['app:av:audio:share'] } }))
  await visitor.reload()
  await button(visitor, '分享').waitFor()
  expect(await button(visitor, '加入说辞').count()).toBe(0)

  const page = await openRecording('id=2001', MANAGER)
  await button(page, '加入说辞').click()
  await button(page, '选择').nth(1).click()
  await page.goBack()
  await button(page, '选择').first().waitFor({ state: 'detached' })
  const text = page.getByPlaceholder('请输入内容')
  // A user may empty the field, go back and choose sentences again. Then the field holds the text of these sentences.
  for (const leave of [() => text.fill('').then(() => page.goBack()), () => {}]) {
    await button(page, '加入说辞').click()
    await button(page, '选择').nth(0).click()
    await button(page, '选择').nth(2).click()
    await button(page, '确认').click()
    await waitForTopPage(page, '/plapp-aicard/resouce/edit-book')
    expect(await text.inputValue()).toMatch(/^您好，欢迎.*朋友推荐.*给父母准备？$/)
    await leave()
  }
  await text.fill('欢迎😀光临©')
  expect(await text.inputValue()).toBe('欢迎光临')
  await button(page, '确认').click()
  await page.getByText('请选择标题').nth(1).waitFor()
  for (const field of ['请选择说辞', '请选择标题']) {
    await button(page, field).click()
    await page.locator('.van-picker-column li').first().waitFor()
    await confirmSheet(page)
  }
  await button(page, '区位与配套/教育配套').waitFor()
  await button(page, '确认').click()
  await page.getByText('添加成功').waitFor()
  await waitForTopPage(page, DETAIL)
  await goTo(page, '/plapp-aicard/marketing/details?id=6001')
  await page.getByText('欢迎光临').waitFor()
})

it('shows the camera video for the current moment of the recording', async () => {
  const page = await openRecording('id=21015&showVideo=1&startTime=118000')
  await page.getByText('当前时间客户未出现在摄像头范围内').waitFor()
  await page.getByText('点位列表').click()
  await page.getByText('沙盘区 - 0m55s').click()
  await page.getByText('客户进入沙盘区点位').waitFor()
  await expect.poll(() => page.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth && video.currentTime), { timeout: 5000 }).toBeGreaterThan(10)
  await button(page, '收起视频').click()
  await button(page, '展开视频').waitFor()
})

it('marks a recording as invalid only with a reason', async () => {
  const page = await openApp('gallery.html#/Valid')
  await button(page, '有效').click()
  await button(page, '无效录音').click()
  await button(page, '确定').click()
  await page.getByText('请输入备注').waitFor()
  await button(page, '空录音').click()
  await button(page, '确定').click()
  await button(page, '无效 空录音').waitFor()
})

it.each([
  ['id=2005', '文本正在加载中，请稍后'],
  ['id=2007', '暂无数据'],
  ['', '参数错误'],
])('says why it shows no transcript when opened with %j', async (query, text) => {
  const page = await openRecording(query, demo.phone)
  await page.getByText(text).waitFor()
})
