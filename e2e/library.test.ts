import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { services } from '@/api/services'
import { expectErrors, holdRequests, openApp, openSignedIn, setLocked, useApp, waitForTopPage } from './app'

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
    await file(page, folder).dblclick({ delay: 100 })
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

  // The phone is locked before the video has loaded.
  const arrive = await holdRequests(page, '**/files/preview/**')
  await file(page, '沙盘区讲解实拍').click()
  await waitForTopPage(page, '/plapp-resources/resources/previewMedia')
  await setLocked(page, true)
  await arrive()
  await expect.poll(() => page.locator('video').evaluate((film: HTMLVideoElement) => film.readyState)).toBe(4)
  expect(await page.locator('video').evaluate((film: HTMLVideoElement) => film.paused)).toBe(true)
  await setLocked(page, false)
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
    await file(page, folder).dblclick({ delay: 100 })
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
