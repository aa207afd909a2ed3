import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { openSignedIn, takeErrors, useApp } from './app'
import { everyPage } from './everyPage'

useApp()

/** Opens a page without other pages below it, so that only this page sends requests. */
const open = (page: Page, address: string) => page.evaluate(address => (globalThis as any).ftr.tools.redirectTab(address), address)

/**
 * From now on, all lists and records at this depth of an answer are null. Answers about the user, the tenant, rights and the cards
 * of a board stay complete, and so do the fields `visit` and `org`.
 * With a `refusal`, the server seems to refuse instead. Both end when `answers` is set in the page.
 */
function leaveOut(page: Page, depth: number, refusal = {}) {
  return page.evaluate(([depth, refusal]) => {
    function without(value: any, depth: number): unknown {
      if (!value || typeof value !== 'object')
        return value
      if (!depth)
        return null
      if (Array.isArray(value))
        return value.map(entry => without(entry, depth))
      return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, ['visit', 'org'].includes(name) ? part : without(part, depth - 1)]))
    }

    const shared = globalThis as unknown as { running: number, answers?: boolean }
    const { get } = Object.getOwnPropertyDescriptor(XMLHttpRequest.prototype, 'response')!
    Object.defineProperty(XMLHttpRequest.prototype, 'response', {
      get(this: XMLHttpRequest) {
        const text = get!.call(this)
        if (typeof text !== 'string' || shared.answers || /\/saas\/v2\/(?:user|tenant)|permission|card\/template/.test(this.responseURL))
          return text
        const { data, ...envelope } = JSON.parse(text)
        return JSON.stringify({ ...envelope, data: without(data, depth), ...refusal })
      },
    })

    const { send } = XMLHttpRequest.prototype
    shared.running = 0
    XMLHttpRequest.prototype.send = function (body) {
      shared.running++
      this.addEventListener('loadend', () => setTimeout(() => shared.running--, 20))
      send.call(this, body)
    }
  }, [depth, refusal] as const)
}

it.each([
  ['all data', 0],
  ['lists and records in the answer', 1],
  ['lists and records in each row', 2],
])('opens every page without errors when the server sends null for %s', async (_, depth) => {
  const page = await openSignedIn()
  await leaveOut(page, depth)
  const failures: Record<string, unknown> = {}
  for (const { path, address } of everyPage) {
    await open(page, address)
    await page.waitForFunction(() => !(globalThis as any).running)
    const [gap] = /.*(?:undefined|null|NaN).*/.exec((await page.locator(`[data-path="${path}"]`).allInnerTexts()).join()) ?? []
    const errors = [...takeErrors(), ...gap ? [`Shows ${gap}`] : []]
    if (errors.length)
      failures[path] = errors
  }
  expect(failures).toEqual({})
})

/** Texts by which a page shows that there is no data. 暂无接待 does not count: the button for receptions shows it whenever no reception runs. */
const nothing = /[^\n]*(?:暂无(?!接待)|无数据|没有|(?<![\d.])0 ?[条个次人%)])[^\n]*/g

it('does not say that there is no data when the data could not be loaded', async () => {
  const page = await openSignedIn()
  async function claimsOf({ path, address }: typeof everyPage[number]): Promise<string[]> {
    await open(page, address)
    await page.waitForFunction(() => !(globalThis as any).running)
    const [text] = await page.locator(`[data-path="${path}"]`).allInnerTexts()
    return text?.match(nothing) ?? []
  }

  await leaveOut(page, 0, { code: '500' })
  const doubtful: { entry: typeof everyPage[number], claims: string[] }[] = []
  for (const entry of everyPage)
    doubtful.push({ entry, claims: await claimsOf(entry) })

  await page.evaluate(() => void ((globalThis as any).answers = true))
  const wrong: Record<string, string[]> = {}
  for (const { entry, claims } of doubtful.filter(({ claims }) => claims.length)) {
    const claimsWithAnswers = await claimsOf(entry)
    if (claims.some(claim => !claimsWithAnswers.includes(claim)))
      wrong[entry.path] = claims
  }
  expect(wrong).toEqual({})
})

/** Fields that the chat server always sends, such as ids, the order and the kind of a message. */
const isKept = (name: string) => /id$|^(?:type|conversationType|flow|status|sequence|role)$/i.test(name)

it('shows the chat pages when the chat server sends null for names, texts and numbers', async () => {
  const page = await openSignedIn()
  await page.routeWebSocket(/socket/, (line) => {
    line.connectToServer().onMessage((text) => {
      const { data, ...frame } = JSON.parse(String(text))
      const told = JSON.stringify(data, (name, value) => name && typeof value !== 'object' && !isKept(name) ? null : value)
      line.send(JSON.stringify({ ...frame, data: told && JSON.parse(told) }))
    })
  })
  await page.evaluate(() => (globalThis as any).ftr.im.connect())

  const group = 'groupID=701'
  for (const address of ['message/index', 'messageChat/index?type=GROUP&chatId=701', `messageChat/groupSetting?${group}`, `messageChat/searchUserList?${group}`]) {
    await open(page, `/pages/${address}`)
    const content = page.locator(`[data-path="/pages/${address.split('?')[0]}"]`)
    await expect.poll(() => content.getByRole('img').or(content.getByRole('textbox')).count()).toBeGreaterThan(0)
    expect(await content.textContent()).not.toMatch(/undefined|null|NaN|加载失败/)
  }
})
