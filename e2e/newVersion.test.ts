import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { button, expectErrors, openApp, openSignedIn, topPage, useApp, waitForTopPage } from './app'
import { demo } from './browser'

useApp()

/** Publishes a newer version: the files of the open version are gone, and the next start of the app loads the new ones. */
async function publish(page: Page): Promise<void> {
  let isGone = true
  expectErrors('status of 404', 'Failed to fetch dynamically imported module')
  await page.route('**/assets/*.js', route => isGone ? route.fulfill({ status: 404 }) : route.continue())
  await page.route(({ pathname }) => pathname === '/', (route) => {
    isGone = !route.request().isNavigationRequest()
    return isGone ? route.fulfill({ body: '<script type="module" src="/assets/newer.js"></script>' }) : route.continue()
  })
}

it.each([
  ['from a newly published version', '<script type="module" src="/assets/newer.js"></script>'],
  ['after a reload if the browser never retries a failed file', undefined],
])('reports a page that cannot be loaded, and opens it at the next tap %s', async (_, body) => {
  const page = await openSignedIn()
  const row = page.getByRole('article').first().getByText(/\*{4}/)
  let isGone = true
  expectErrors('status of 404', 'Failed to fetch dynamically imported module')
  await page.route('**/assets/*.js', route => isGone ? route.fulfill({ status: 404 }) : route.continue())
  await row.click()
  await page.getByRole('status').getByText('网络开小差').waitFor()

  if (!body)
    await page.evaluate(() => void Object.defineProperty(navigator, 'userAgent', { value: 'Firefox' }))
  await page.route(({ pathname }) => pathname === '/', (route) => {
    isGone = !route.request().isNavigationRequest()
    return isGone && body ? route.fulfill({ body }) : route.continue()
  })
  await row.click()
  await waitForTopPage(page, '/plapp-customer/detail/index')
})

it.each([
  ['on a bad connection', undefined],
  ['in a Wi-Fi that requires a sign-in first', { contentType: 'text/html', body: '<form>Accept</form>' }],
])('does not reload the app %s, even if a page fails to load twice', async (_, signIn) => {
  const page = await openSignedIn()
  expectErrors('status of 404', 'Failed to fetch dynamically imported module', 'Failed to load module script')
  await page.route('**/assets/*.js', route => route.fulfill(signIn ?? { status: 404 }))
  if (signIn)
    await page.route(({ pathname }) => pathname === '/', route => route.fulfill(signIn))
  await page.evaluate(() => void (document.title = 'as before'))
  for (const _ of ['first', 'second']) {
    const reached = page.waitForResponse(response => new URL(response.url()).pathname === '/')
    await page.getByRole('article').first().getByText(/\*{4}/).click()
    await reached
  }
  await page.waitForTimeout(500)
  expect(await page.title()).toBe('as before')
})

async function openChat(page: Page): Promise<void> {
  await page.getByText('云栖江湾销售一组').first().click()
  await waitForTopPage(page, '/pages/messageChat/index')
}

it('asks the user to return to the home page, and loads the new version there', async () => {
  const page = await openSignedIn('/pages/message/index')
  const more = topPage(page).getByRole('button', { name: '更多' })
  await openChat(page)
  await publish(page)
  await more.click()
  await page.getByRole('status').getByText('请返回首页后重试').waitFor()

  await button(page, '返回').click()
  await page.waitForEvent('domcontentloaded')
  await openChat(page)
  await more.click()
  await waitForTopPage(page, '/pages/messageChat/groupSetting')
})

it('asks the user to return to the home page when a part of a page cannot be loaded', async () => {
  const page = await openSignedIn('/pages/message/index')
  await openChat(page)
  await publish(page)
  await button(page, '查看图片').click()
  await page.getByRole('status').getByText('请返回首页后重试').waitFor()
})

it('asks the user to return to the home page if the browser never retries a failed file', async () => {
  const page = await openSignedIn('/pages/message/index')
  await openChat(page)
  expectErrors('status of 404', 'Failed to fetch dynamically imported module')
  await page.evaluate(() => void Object.defineProperty(navigator, 'userAgent', { value: 'Firefox' }))
  await page.route('**/assets/*.js', route => route.fulfill({ status: 404 }))
  for (const words of ['网络开小差', '请返回首页后重试']) {
    await topPage(page).getByRole('button', { name: '更多' }).click()
    await page.getByRole('status').getByText(words).waitFor()
  }
})

it('signs the user in from a login page of the previous version', async () => {
  const page = await openApp()
  await page.getByText('密码登录').click()
  await waitForTopPage(page, '/pl-base/pages/login/accLogin')
  await publish(page)
  await page.getByPlaceholder('请输入账号').fill(demo.phone)
  await page.getByPlaceholder('请输入密码').fill(demo.password)
  await topPage(page).getByRole('checkbox').click()
  await button(page, '登录').click()
  await waitForTopPage(page, '/plapp-customer/customer/index')
})

it.each([
  ['the home page', '/plapp-customer/customer/index', () => openSignedIn()],
  ['a shared page without a login', '/plapp-resources/shares/files', () => openApp('#/plapp-resources/shares/files?id=yunqi-plans')],
])('offers a retry when %s cannot be loaded at the start', async (_, path, openFirst) => {
  const page = await openFirst()
  await waitForTopPage(page, path)
  expectErrors('ERR_FAILED', 'Failed to fetch dynamically imported module')
  const pages = '**/assets/pageFiles*.js'
  await page.route(pages, route => route.abort())
  await page.reload()
  await page.getByText('服务器暂时没有响应').waitFor()
  await page.unroute(pages)
  await page.context().setOffline(true)
  await Promise.all([page.waitForEvent('requestfailed'), button(page, '重试').click()])
  await page.getByText('服务器暂时没有响应').waitFor()
  await page.context().setOffline(false)
  await waitForTopPage(page, path)
})

it('offers a retry when the network fails before the app\'s script has arrived', async () => {
  const page = await openApp()
  expectErrors('ERR_FAILED')
  await page.route('**/assets/index-*.js', route => route.abort(), { times: 1 })
  await page.reload()
  await page.getByText('加载失败，点击重试').click()
  await page.getByPlaceholder('请输入手机号').waitFor()
  // A browser may block scripts that others have added to the page. The app goes on without them.
  await page.route('**/statistics.js', route => route.abort())
  await page.addScriptTag({ type: 'module', url: '/statistics.js' }).catch(() => {})
  expect(await page.getByPlaceholder('请输入手机号').count()).toBe(1)
})
