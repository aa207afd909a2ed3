import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { button, expectErrors, openApp, openSignedIn, topPage, useApp, waitForTopPage } from './app'

useApp()

const home = '/plapp-customer/customer/index'

it('starts even if the stored data cannot be read', async () => {
  const page = await openApp()
  await page.evaluate(() => ['_FTR_PL_TOKEN', '_FTR_PL_USER_INFO', 'moreCount', '_FTR_PL_ALL_MENU'].forEach(key => localStorage.setItem(key, '{broken')))
  await page.reload()
  await page.getByPlaceholder('请输入手机号').waitFor()
})

it('shows an error message for invalid request options and for answers that are not JSON', async () => {
  const page = await openSignedIn()
  const ask = (method: string, options: unknown) => page.evaluate(({ method, options }) =>
    (globalThis as any).ftr.http[method](options).catch((failure: unknown) => ({ failure })), { method, options })

  expect(await ask('GET', 'text')).toEqual({ code: -1, msg: '传入参数不正确', data: {} })
  await page.getByText('传入参数不正确').waitFor()

  expectErrors('status of 502')
  await page.route('**/odd*', route => route.fulfill({ status: 502, body: '<h1>Bad gateway</h1>', contentType: 'text/html' }))
  expect(await ask('POST', { url: '/odd', isShowLoading: true })).toEqual({ failure: '<h1>Bad gateway</h1>' })
  // A toast hides the loading indicator, so the test waits until the toast has gone.
  await page.getByText('网络开小差～').waitFor()
  await page.getByText('网络开小差～').waitFor({ state: 'detached' })
  expect(await page.getByRole('progressbar').count()).toBe(0)
})

it('does not open addresses outside the app, or send requests to them', async () => {
  expectErrors('status of 404')
  const page = await openSignedIn()
  const outside: string[] = []
  page.on('request', request => request.method() === 'POST' && !request.url().includes('/dc/api/') && outside.push(request.url()))
  const addresses = {
    'a script': 'javascript:alert(1)',
    'another host': '//evil.example/x',
    'a host behind a backslash': '/\\evil.example/x',
    'a host that would follow the server\'s name': '@evil.example/x',
    'no page of ours': '/pages/none/index',
  }
  for (const url of Object.values(addresses)) {
    await page.evaluate(address => void (location.hash = address), home)
    await waitForTopPage(page, home)
    for (const action of ['open', 'request'])
      await page.evaluate(([url, action]) => (globalThis as any).ftr.action.actionToPage({ url, action, p: {} }), [url, action])
    await waitForTopPage(page, '/pages/message/index')
  }
  expect(outside.filter(address => address.includes('evil'))).toEqual([])
})

function openKeyboard(page: Page) {
  return page.evaluate(() => {
    Object.defineProperty(visualViewport, 'height', { value: 300 })
    visualViewport!.dispatchEvent(new Event('resize'))
  })
}

it('keeps the focused field visible above the keyboard', async () => {
  const page = await openSignedIn('/plapp-aicard/visitorOrder/next')
  await page.getByText('手机号').click()
  const field = page.getByRole('textbox', { name: '手机号' })
  await field.waitFor()
  await openKeyboard(page)
  const isSeen = () => field.boundingBox().then(box => box!.y > 0 && Math.floor(box!.y + box!.height) <= 300)
  await expect.poll(isSeen).toBe(true)
  // The focus leaves the field while the keyboard is still open.
  await page.locator('[data-path$="/next"]').evaluate((frame) => {
    frame.tabIndex = -1
    frame.focus()
  })
  expect(await isSeen()).toBe(true)
})

it('keeps the search field below the status bar when the keyboard opens', async () => {
  const page = await openSignedIn('/plapp-resources/resources/projectLib')
  await page.evaluate(() => document.documentElement.style.setProperty('--safe-area-inset-top', '44px'))
  await page.getByRole('button', { name: '搜索' }).click()
  const field = page.getByPlaceholder('仅限搜索当前项目知识库')
  await field.fill('户型')
  await openKeyboard(page)
  expect((await field.boundingBox())!.y).toBeGreaterThan(44)
})

it('keeps a field visible above the keyboard in a sheet that covers all pages', async () => {
  const page = await openSignedIn('/plapp-aicard/resouce/detail?id=21030', '13600002104')
  await page.getByRole('button', { name: '话术点', exact: true }).click()
  await page.getByRole('button', { name: /^教育配套/ }).click()
  await page.getByRole('link', { name: '教育配套' }).click()
  await page.getByRole('button', { name: '新增', exact: true }).first().click()
  const field = page.getByPlaceholder('请输入提示词')
  await field.fill('地铁口')
  await openKeyboard(page)
  await expect.poll(() => field.boundingBox().then(box => box!.y)).toBeLessThan(250)
})

it('still shows the home page after an unknown address', async () => {
  const page = await openSignedIn()
  await page.evaluate(() => void (location.hash = '/constructor'))
  await page.waitForTimeout(100)
  await waitForTopPage(page, home)
})

it('opens a row with the keyboard, focuses the new page\'s title, then focuses the row again', async () => {
  const page = await openSignedIn('/plapp-aicard/aiCard/visitList')
  await page.getByRole('link').first().focus()
  await page.keyboard.press('Enter')
  await waitForTopPage(page, '/plapp-aicard/visitorDetail/customer')
  await page.locator('h1:focus', { hasText: '来访客户' }).waitFor()
  await button(page, '返回').click()
  await topPage(page).locator('[role=link]:focus').waitFor()
})

it('turns the date wheel to the day chosen by keyboard, and returns the focus on closing', async () => {
  const page = await openApp('gallery.html#/DateTimePicker')
  await page.getByRole('button', { name: '添加备忘' }).click()
  const heightOf = async (option: string) => (await page.getByRole('button', { name: option }).boundingBox())!.y
  await page.getByRole('button', { name: '20日' }).focus()
  await page.keyboard.press('Enter')
  await expect.poll(async () => await heightOf('20日') - await heightOf('2027年')).toBe(0)
  expect(await page.getByRole('button', { name: '日', pressed: true }).allTextContents()).toEqual(['20日'])
  await page.keyboard.press('Escape')
  await page.locator('button:focus', { hasText: '添加备忘' }).waitFor()
})

it('opens and closes a filter with the keyboard', async () => {
  const page = await openApp('gallery.html#/FilterBar')
  await page.getByRole('button', { name: '全部状态' }).first().focus()
  await page.keyboard.press('Enter')
  await page.getByRole('button', { expanded: true }).waitFor()
  await page.keyboard.press('Escape')
  await page.locator('[aria-expanded=false]:focus').waitFor()
})
