import type { Locator } from 'playwright-core'

async function middleOf(target: Locator): Promise<{ x: number, y: number }> {
  const { x, y, width, height } = (await target.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

/** Moves something sideways and keeps the finger on it until the returned function is called. */
export async function swipeAndHold(what: Locator, by: number): Promise<() => Promise<unknown>> {
  const browser = await what.page().context().newCDPSession(what.page())
  const { x, y } = await middleOf(what)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number, y: number }[]) => browser.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x: x - by / 2, y })
  for (const part of [0.2, 0.4, 0.6, 0.8, 1])
    await touch('touchMove', { x: x + by * (part - 0.5), y })
  return () => touch('touchEnd')
}

/** Drags `what` with a finger to `onto`, or only `part` of the way. Before that, the finger rests for `rest` ms. */
export async function drag(what: Locator, onto: Locator, part = 1, rest = 0): Promise<void> {
  const page = what.page()
  await what.click({ trial: true }) // waits until nothing moves
  await page.locator('.second-tap').waitFor({ state: 'detached' })
  const browser = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number, y: number }[]) => browser.send('Input.dispatchTouchEvent', { type, touchPoints })
  const [from, to] = [await middleOf(what), await middleOf(onto)]
  const steps = 8
  await touch('touchStart', from)
  await page.waitForTimeout(rest)
  for (let step = 1; step <= steps; step++) {
    await touch('touchMove', { x: from.x + (to.x - from.x) * part * step / steps, y: from.y + (to.y - from.y) * part * step / steps })
    // Lists check the position of the finger every 50 ms.
    await page.waitForTimeout(60)
  }
  await touch('touchEnd')
}
