import { it } from 'vitest'
import { openApp, useApp } from './app'

useApp()

it('lets a page connect to a badge, and disconnects the badge when the page closes', async () => {
  const page = await openApp('gallery.html#/Badge')
  const order = (name: string) => page.getByRole('button', { name }).click()
  await page.getByRole('button', { name: '连接' }).last().click()
  await page.getByText('200 success 3').waitFor()
  await order('getDeviceVersion')
  await page.getByText('200 success "1.2.6"').waitFor()

  await order('返回')
  await page.getByText('Badge', { exact: true }).click()
  await order('connectStatus')
  await page.getByText('工牌未连接').waitFor()
})
