import { it } from 'vitest'
import { expectErrors, openSignedIn, shown, useApp } from './app'

useApp()

it('says when a page cannot be fetched, and loads it from a version that has been published meanwhile', async () => {
  const page = await openSignedIn()
  const row = page.getByRole('article').first().getByText(/\*{4}/)
  let isGone = true
  expectErrors('status of 404', 'Failed to fetch dynamically imported module')
  await page.route('**/assets/*.js', route => isGone ? route.fulfill({ status: 404 }) : route.continue())
  await row.click()
  await page.getByRole('status').getByText('网络开小差').waitFor()

  await page.route(({ pathname }) => pathname === '/', (route) => {
    isGone = !route.request().isNavigationRequest()
    return isGone ? route.fulfill({ body: '<script type="module" src="/assets/newer.js"></script>' }) : route.continue()
  })
  await row.click()
  await shown(page, '/plapp-customer/detail/index')
})
