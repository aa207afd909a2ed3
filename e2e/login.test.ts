import { expect, it } from 'vitest'
import { openApp, shown, useApp } from './app'
import { signIn } from './signIn'

useApp()

const home = '/plapp-customer/customer/index'

it('signs in by code and stands on the first page of the tab bar', async () => {
  const page = await openApp()
  await signIn(page)
  await shown(page, home)
  await page.reload()
  await shown(page, home)
  expect(page.url()).toContain(home)
})
