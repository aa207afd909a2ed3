import { expect, it } from 'vitest'
import { openApp, useApp, waitForTopPage } from './app'

useApp()

async function openBlock(address: string) {
  const page = await openApp(`gallery.html#/${address}`)
  await waitForTopPage(page, `/${address.split('?')[0]}`)
  return page
}

it('renders only the rows near the visible part of a list, without gaps', async () => {
  const page = await openBlock('VirtualList')
  const rows = page.locator('[data-row]')
  const area = page.locator('.overflow-y-auto')
  /** Every row begins where the one above ends, and the rows fill the area. */
  const gaps = () => area.evaluate((area) => {
    const boxes = [...area.querySelectorAll('[data-index]')].map(row => row.getBoundingClientRect())
    const { top, bottom } = area.getBoundingClientRect()
    const covers = boxes[0]!.top <= top && boxes.at(-1)!.bottom >= bottom - 1
    return { covers, widest: Math.max(...boxes.slice(1).map((box, at) => Math.abs(box.top - boxes[at]!.bottom))) }
  })

  for (const share of [0.1, 0.9, 0.35, 0.999]) {
    await area.evaluate((area, share) => area.scrollTop = area.scrollHeight * share, share)
    await expect.poll(gaps).toEqual({ covers: true, widest: expect.closeTo(0, 0) })
    expect(await rows.count()).toBeLessThan(30)
  }
  await page.getByText('end', { exact: true }).click()
  await page.getByRole('button', { name: '2501' }).click()
  await expect.poll(() => page.getByText(/^2501 /).boundingBox().then(box => box && box.y > 300 && box.y < 500)).toBe(true)

  await page.evaluate(() => dispatchEvent(new Event('statusTap')))
  await expect.poll(() => area.evaluate(area => area.scrollTop)).toBe(0)
})

it('loads each page of a list once, and a failed page again on retry', async () => {
  const page = await openBlock('PagedList')
  const toEnd = () => page.locator('.overflow-y-auto').evaluate(area => area.scrollTop = area.scrollHeight)
  await page.getByText('10 / 40').waitFor()

  await page.getByLabel('refuse').check()
  await toEnd()
  await page.getByText('点击重试').waitFor()
  await page.getByLabel('refuse').uncheck()
  await page.getByText('点击重试').click()
  for (const count of [20, 30, 40]) {
    await page.getByText(`${count} / 40`).waitFor()
    await toEnd()
  }
  await page.getByText('没有更多了').waitFor()
  await page.getByText('asked for 1 2 2 3 4', { exact: false }).waitFor()
})

it('loads more rows when the window becomes taller', async () => {
  const page = await openBlock('PagedList')
  await page.getByText('10 / 40').waitFor()
  await page.setViewportSize({ width: 375, height: 1400 })
  await page.getByText('20 / 40').waitFor()
})

it('closes one popup with each back press, and then the page', async () => {
  const page = await openApp('gallery.html')
  await page.getByText('Popups').click()
  await waitForTopPage(page, '/Popups')
  await page.getByRole('button', { name: 'title and button' }).click()
  const sheet = page.getByRole('heading', { name: '来访详情' })
  await sheet.waitFor()
  await page.evaluate(() => [...document.querySelectorAll('button')].find(button => button.textContent?.includes('confirm'))!.click())
  const question = page.getByText('是否确认更改本次接待主销').locator('visible=true')
  await question.waitFor()

  await page.goBack()
  await question.waitFor({ state: 'hidden' })
  expect(await sheet.isVisible()).toBe(true)
  await page.goBack()
  await sheet.waitFor({ state: 'hidden' })
  await waitForTopPage(page, '/Popups')
  await page.goBack()
  await waitForTopPage(page, '/')
})

it('ignores a second tap while the first action is still running', async () => {
  const page = await openBlock('Popups')
  await page.getByRole('button', { name: 'slow 0' }).click()
  await page.getByRole('button', { name: '保存' }).dblclick()
  await page.getByRole('button', { name: '保存' }).waitFor({ state: 'detached' })
  await page.getByRole('button', { name: 'slow 1' }).waitFor()
})

it('ignores a second tap on an action sheet that is closing', async () => {
  const page = await openBlock('Popups')
  await page.getByRole('button', { name: 'actions' }).click()
  const action = page.getByRole('button', { name: '分享' })
  await action.click({ trial: true })
  const { x, y, width, height } = (await action.boundingBox())!
  for (const wait of [150, 400]) {
    await page.mouse.click(x + width / 2, y + height / 2)
    await page.waitForTimeout(wait)
  }
  await page.getByRole('button', { name: 'actions 分享', exact: true }).waitFor()
})

const hostile = [
  `<img src=x onerror="document.title='ran'">`,
  `<script>document.title='ran'</script>`,
  `<svg onload="document.title='ran'"></svg>`,
  `"><a href="javascript:document.title='ran'">打开</a>`,
  `{{ document.title = 'ran' }}`,
].join(' ')

it('shows HTML in a text as plain text, in every component', async () => {
  const page = await openBlock(`Texts?text=${encodeURIComponent(hostile)}`)
  const seen = page.getByText(hostile, { exact: true }).locator('visible=true')
  const inPage = await seen.count()
  expect(inPage).toBeGreaterThan(3)
  for (const opener of ['dialog', 'reasons', 'actions', 'confirm', '更多']) {
    await page.getByRole('button', { name: opener, exact: true }).click()
    await expect.poll(() => seen.count()).toBeGreaterThan(inPage)
    await page.goBack()
    await expect.poll(() => seen.count()).toBe(inPage)
  }
  expect(await page.title()).not.toBe('ran')
  expect(await page.locator('img[src=x], a[href^=javascript], svg[onload]').count()).toBe(0)
})
