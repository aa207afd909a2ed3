import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { goTo, openApp, openSignedIn, setLocked, takeErrors, useApp, waitForTopPage } from './app'
import { signIn } from './signIn'

useApp()

interface Event { id: string, distinct_id: string, event: string, properties: Record<string, string> }

/** The usage reports that the app sends, in order. */
function collected(page: Page) {
  const events: Event[] = []
  const heartBeats: string[] = []
  page.on('request', (request) => {
    const url = new URL(request.url())
    if (url.pathname.endsWith('/report'))
      events.push(...request.postDataJSON().events)
    if (url.pathname.endsWith('/heart-beat'))
      heartBeats.push(url.searchParams.get('eventIds')!)
  })
  return { events, heartBeats }
}

it('reports page views, taps and the end of each view, but no tokens or codes', async () => {
  const page = await openApp()
  const { events, heartBeats } = collected(page)
  const views = () => events.filter(({ event }) => event === 'page_view')
  const pages = () => views().map(({ properties }) => properties.page_id)
  await expect.poll(pages).toEqual(['pl-base/pages/login/smsLogin'])
  await signIn(page)
  await waitForTopPage(page, '/plapp-customer/customer/index')
  await expect.poll(pages).toHaveLength(2)
  const home = views()[1]!
  expect(home.properties).toMatchObject({ page_id: 'plapp-customer/customer/index', referer: 'pl-base/pages/login/smsLogin', user_name: '陈婉清' })

  await page.evaluate(() => void (location.hash = '/pages/excessive/index?token=s3cret&title=x'))
  await waitForTopPage(page, '/pages/excessive/index')
  await expect.poll(() => heartBeats).toContain(home.id)
  await expect.poll(pages).toHaveLength(3)

  // The user only swipes past the app, from one app to another.
  await setLocked(page, true)
  await Promise.all([setLocked(page, false), setLocked(page, true)])
  await page.waitForTimeout(1000)
  expect(pages()).toHaveLength(3)

  // A tapped notice, too, opens its page as soon as the user returns to the app.
  await setLocked(page, false)
  await page.goBack()
  await expect.poll(() => pages().at(-1)).toBe(home.properties.page_id)

  // A link can also open in a tab behind the one in use.
  await page.addInitScript(() => Object.defineProperty(document, 'hidden', { value: true, configurable: true }))
  const viewed = pages().length
  await page.reload()
  await expect.poll(pages).toHaveLength(viewed + 1)

  expect(events.some(({ event, properties }) => event === 'button_click' && properties.button_title === '登录')).toBe(true)
  expect(JSON.stringify(events)).not.toMatch(/s3cret|123456/)
})

it('reports the phone and the page, but no names or phone numbers of people on it', async () => {
  // The chat's code is loaded, so the chat opens at once later on.
  const page = await openSignedIn('/pages/messageChat/index?type=C2C&chatId=im-103', '13600002104')
  await page.waitForTimeout(1500)
  const { events, heartBeats } = collected(page)
  // Pages that follow one another at once count as one view. So the test waits for each view before it opens the next page.
  const titles = () => events.filter(({ event }) => event === 'page_view').map(({ properties }) => properties.page_title)
  const viewed = (title?: string) => expect.poll(titles).toContain(title)
  const open = (address: string) => page.evaluate(address => void (location.hash = address), address)
  await open('/pages/addressBook/addressDetail?id=1004')
  await viewed('云栖江湾销售一组')
  await page.getByRole('button', { name: '许静宜' }).click()
  await viewed(undefined)
  await page.getByText('发消息').click()
  await viewed('聊天')
  await open('/pl-base/pages/set/set')
  await viewed('设置')
  await page.getByText('退出登录').click()
  await viewed('验证码登录')
  expect(heartBeats).toContain(events.find(({ properties }) => properties.page_title === '设置')!.id)

  expect(events.find(({ properties }) => properties.button_title === '发消息')?.properties.page_id).toBe('pages/addressBook/userDetail')
  expect(JSON.stringify(events)).not.toMatch(/许静宜|13600002103/)
  expect(new Set(events.map(({ distinct_id }) => distinct_id)).size).toBe(1)
})

it('reports an error when a single card cannot be rendered', async () => {
  const page = await openSignedIn(undefined, '13600002104')
  const { events } = collected(page)
  await page.route('**/board/tag:rank*', route => route.fulfill({ json: { code: '0', data: { tagSpeechRank: [null] } } }))
  await goTo(page, '/plapp-aicard/cockpit/index')
  await page.getByRole('heading', { name: '关注重点' }).scrollIntoViewIfNeeded()
  await expect.poll(() => events.map(({ properties }) => properties.err_msg)).toContainEqual(expect.stringContaining('speechId'))
  expect(takeErrors()).not.toEqual([])
})

it('reports a repeated error once per page until the app is left, with file and line', async () => {
  const page = await openSignedIn()
  const { events } = collected(page)
  const errors = () => events.filter(({ properties }) => properties.button_title === 'error').map(({ properties }) => `${properties.err_msg} ${properties.err_stack}`)
  const fail = (message: string, times = 1) => page.evaluate(([message, times]) => {
    const error = Object.assign(new Error(message), { stack: `${message}\n at tick (https://x.example/assets/a-b_1.js:2:34)\n at https://x.example/?token=s3cret:5:6` })
    for (let i = 0; i < times; i++)
      dispatchEvent(new ErrorEvent('error', { error }))
  }, [message, times] as const)
  await fail('in a timer', 50)
  await goTo(page, '/pl-base/pages/set/set')
  await waitForTopPage(page, '/pl-base/pages/set/set')
  await fail('in a timer', 50)
  await setLocked(page, true)
  await setLocked(page, false)
  await fail('in a timer', 50)
  await fail('last')
  await expect.poll(errors).toContain('last a-b_1.js:2:34')
  expect(errors()).toEqual([...Array.from({ length: 3 }).fill('in a timer a-b_1.js:2:34'), 'last a-b_1.js:2:34'])
})
