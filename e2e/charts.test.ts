import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { expectErrors, goTo, openApp, useApp } from './app'

useApp()

const block = (name: string) => openApp(`gallery.html#/${name}`)
const example = (page: Page, title: string) => page.locator('section section', { hasText: title }).first()

it('reports the tapped slice of a donut', async () => {
  const page = await block('Donuts')
  const chart = example(page, 'EchartsPie')
  await chart.getByText('400-500万:97').waitFor()
  const { width, height } = (await chart.locator('svg').boundingBox())!
  await chart.locator('svg').tap({ position: { x: width / 2 + 65, y: height / 2 - 35 } })
  await chart.getByText('预算 300-400万').waitFor()
})

it('redraws a chart in place when its data or size changes', async () => {
  const page = await block('Donuts')
  const chart = example(page, 'Pie:')
  await chart.getByText('首访:186').waitFor()
  const drawing = await chart.locator('svg').elementHandle()
  await chart.getByText('上一周期').tap()
  await chart.getByText('首访:42').waitFor()
  await page.setViewportSize({ width: 320, height: 812 })
  await expect.poll(async () => (await drawing!.boundingBox())?.width).toBe(320 - 48)
})

it('draws a chart on retry if its code could not be fetched', async () => {
  const page = await openApp('gallery.html')
  expectErrors('net::ERR_FAILED')
  const code = '**/assets/engine*.js'
  await page.route(code, route => route.abort())
  await goTo(page, '/Donuts')
  const chart = example(page, 'Pie:')
  const retry = chart.getByRole('button', { name: '点击重试' })
  await retry.waitFor()
  await page.unroute(code)
  await retry.tap()
  await chart.getByText('首访:186').waitFor()
})

it('reports the tapped radar label, even if two begin alike, and ignores a quick second tap', async () => {
  const page = await block('Radar')
  const chart = example(page, 'Rates')
  const [first, second] = ['绍自己', '上名片'].map(end => chart.getByRole('button', { name: end }))
  const other = await first!.elementHandle()
  await second!.evaluate((label: HTMLElement, other) => [label, other as HTMLElement].forEach(tapped => tapped.click()), other)
  await chart.getByText('the last level 开场问候并递上名片').waitFor()
  expect(await chart.getByText('the last level 开场问候并递上名片').count()).toBe(1)
  await page.waitForTimeout(1000)
  await first!.tap()
  await chart.getByText('the last level 开场问候并介绍自己').waitFor()
})

it('shows the sample texts of a talk point, or an empty list if they fail to load', async () => {
  const page = await block('ScrollTable')
  const open = () => page.getByRole('button', { name: '主动问候' }).first().tap()
  await open()
  await page.getByText('标准范文').waitFor()
  await page.getByRole('button', { name: '关闭' }).tap()
  expectErrors('net::ERR_FAILED')
  await page.route('**/essayCollect/by-speech*', route => route.abort())
  await open()
  await page.getByText('暂无数据').waitFor()
  expect(await page.getByText('标准范文').count()).toBe(0)
})

it('shows one tooltip at a time, and closes it on a tap anywhere', async () => {
  const page = await block('SmallThings')
  const tip = page.getByRole('tooltip')
  await page.getByText('使用数据', { exact: true }).dblclick({ delay: 60 })
  await tip.getByText('时间筛选').waitFor()
  await page.getByText('购房预算').tap()
  expect(await tip.allTextContents()).toEqual(['客户计划的购房总价'])
  await page.getByText('StyleTimeCard: today').tap()
  expect(await tip.count()).toBe(0)

  // In a wide window, the app is only a column. Everything outside this column is cut off.
  await page.setViewportSize({ width: 1000, height: 800 })
  await page.getByText('购房预算').evaluate(label => label.style.cssText = 'order: 1; margin-left: auto')
  await page.getByText('购房预算').tap()
  const { x, width } = (await tip.boundingBox())!
  expect(x + width).toBeLessThan(740)
})
