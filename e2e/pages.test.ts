import { expect, it } from 'vitest'
import { button, confirmSheet, goTo, openSignedIn, takeErrors, topPage, useApp, waitForTopPage } from './app'
import { everyPage } from './everyPage'

useApp()

const controls = ['button', 'link', 'switch', 'checkbox', 'textbox'] as const

it('opens every page with content, named controls and no errors', async () => {
  const page = await openSignedIn()
  const failures: Record<string, unknown> = {}
  for (const { path, address } of everyPage) {
    await page.evaluate(address => void (location.hash = address), address)
    await waitForTopPage(page, path).catch(error => failures[path] = error)
    await page.waitForLoadState('networkidle')
    const content = page.locator(`[data-path="${path}"]`)
    const shows = content.filter({ hasText: /\S/ }).or(content.locator('img, iframe')).first()
    const isEmpty = await shows.waitFor({ timeout: 5000 }).then(() => false, () => true)
    const nameless = controls.map(role => content.getByRole(role, { name: /^$/ })).reduce((all, more) => all.or(more))
    const errors = [...takeErrors(), ...await nameless.evaluateAll(parts => parts.map(part => `Without a name: ${part.outerHTML}`))]
    if (isEmpty || errors.length)
      failures[path] ??= isEmpty ? 'shows nothing' : errors
  }
  expect(failures).toEqual({})
}, 300000)

it('does not cut off labels and titles when an Android phone enlarges the text', async () => {
  const page = await openSignedIn('/plapp-aicard/cockpit/index', '13600002104')
  // This is how Android's web view enlarges letters: the size of `em` stays the same.
  await page.addStyleTag({ content: 'html { -webkit-text-size-adjust: 150% !important }' })
  const isCut = ({ scrollWidth, clientWidth }: Element) => scrollWidth > clientWidth
  expect(await topPage(page).getByText('多次来访').evaluate(isCut)).toBe(false)
  await goTo(page, '/plapp-aicard/receive/index')
  expect(await topPage(page).locator('h1', { hasText: '接待记录' }).evaluate(isCut)).toBe(false)
  await goTo(page, '/plapp-aicard/visitorOrder/next')
  await button(page, /^到访时间/).click()
  await confirmSheet(page)
  expect(await topPage(page).getByText(/^2027-01-04 /).evaluate(isCut)).toBe(false)
})
