import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { holdRequests, openApp, openSignedIn, setLocked, useApp, waitForTopPage } from './app'

useApp()

const SCRIPT = '/plapp-aicard/marketing/details'
const heard = (page: Page) => page.locator(`[data-path="${SCRIPT}"] button.bg-brand-soft`)

it('prints a long script completely while it plays, and opens it again at the top', async () => {
  const page = await openSignedIn('/plapp-aicard/marketing/list')
  await page.getByText('云栖江湾一房一说').click()
  await page.getByRole('button', { name: '从头播放' }).click()
  await heard(page).getByText('201室').waitFor()
  await page.getByRole('button', { name: '1.0x' }).click()
  await page.getByText('2.0x').click()

  await page.getByRole('button', { name: '分享' }).click()
  await page.getByText('打印').click()
  await page.getByText('确认').click()
  await waitForTopPage(page, '/plapp-aicard/exportMarketing/index')
  await page.getByText('2604室').last().waitFor()
  await page.evaluate(() => void (window.open = address => Object.assign(window, { printed: address }) as unknown as Window))
  await page.getByRole('button', { name: '打印' }).click()
  const file = await page.waitForFunction(() => (window as { printed?: string }).printed, null, { timeout: 60000 })
  const pdf = await file.evaluate(async address => (await fetch(address!)).text())
  const heights = [...pdf.matchAll(/\/Height (\d+)/g)].map(match => Number(match[1]))
  const pages = pdf.match(/\/Type \/Page\n/g)!.length
  // A page holds about twelve paragraphs. A single picture of the whole script would be too high, and stay blank.
  expect(pages).toBeGreaterThan(300 / 14)
  expect(Math.max(...heights)).toBeLessThan(16384)
  expect(heights.reduce((sum, height) => sum + height)).toBeGreaterThan((pages - 1) * 1440)

  // Meanwhile, the script has continued to play.
  await expect.poll(() => heard(page).textContent(), { timeout: 15000 }).not.toContain('201室')
  await page.getByRole('button', { name: '返回' }).last().click()
  await waitForTopPage(page, SCRIPT)
  await page.getByRole('button', { name: '停止播放' }).click()
  await page.getByRole('button', { name: '目录' }).click()
  await page.getByRole('navigation').getByText('3号楼高区').click()
  const title = page.getByRole('button', { name: '3号楼高区' })
  await expect.poll(async () => (await title.boundingBox())?.y).toBeLessThan(120)
  await page.getByRole('button', { name: '返回' }).last().click()
  await waitForTopPage(page, '/plapp-aicard/marketing/list')
  await page.getByText('云栖江湾一房一说').click()
  await waitForTopPage(page, SCRIPT)
  await title.waitFor()
  expect((await title.boundingBox())!.y).toBeGreaterThan(812)

  // Scrolling up with the mouse wheel shows the page's header again, as with a finger.
  await page.mouse.move(180, 400)
  await page.mouse.wheel(0, 600)
  await page.getByRole('button', { name: '目录' }).click()
  await page.getByRole('navigation').getByText('3号楼高区').click()
  await expect.poll(async () => (await title.boundingBox())?.y).toBeLessThan(120)
  await expect.poll(async () => {
    await page.mouse.wheel(0, -50)
    return (await page.getByRole('button', { name: '分享' }).boundingBox())!.y
  }).toBeGreaterThan(0)
})

it('shows an outsider only the shared part of a script, with the comments of colleagues', async () => {
  const page = await openSignedIn(`${SCRIPT}?id=6001`)
  await page.getByText('今年刚划进学区').click()
  await page.getByLabel('评论', { exact: true }).fill('先给客户看划片文件')
  await page.keyboard.press('Enter')
  await page.getByText('发送评论成功!').waitFor()
  await page.getByText('匿名(自己)').waitFor()
  await page.getByRole('button', { name: '赞', exact: true }).click()
  await page.getByText('点赞成功').waitFor()
  await page.getByRole('button', { name: '从这里播放' }).click()
  await page.getByRole('dialog').getByText('1.0x').click()
  await page.getByText('1.5x').click()
  await page.getByRole('button', { name: '关闭' }).click()

  await page.getByRole('button', { name: '分享' }).click()
  await page.getByText('复制链接').click()
  const created = page.waitForResponse('**/shorturl/create*')
  await page.getByRole('button', { name: '成交最多' }).click()
  await page.getByText('确认').click()
  const { data: { shortUrl } } = await (await created).json() as { data: { shortUrl: string } }

  const outside = await openApp(new URL(shortUrl).pathname.slice(1))
  await outside.getByText('今年刚划进学区').click()
  await outside.getByText('先给客户看划片文件').waitFor()
  expect(await outside.getByPlaceholder('说说你的建议').count()).toBe(0)
  await outside.getByRole('button', { name: '关闭' }).click()
  expect(await outside.getByText('对口云栖中学').count()).toBe(0)
  expect(await outside.getByRole('button', { name: /分享|播放|返回/ }).count()).toBe(0)
})

it('writes an essay by speaking, and studies another by reading it aloud', async () => {
  const page = await openSignedIn('/plapp-aicard/essay/essayList')
  await page.getByRole('button', { name: '我的贡献' }).click()
  await page.route('**/essayCollect/speech/essays*', route => route.fulfill({ json: { code: '1', msg: '服务器开小差了', data: null } }), { times: 1 })
  await page.getByText('去贡献').click()
  await page.getByText('点击重试').click()
  await page.getByText('提交', { exact: true }).click()
  await page.getByText('请先填写范文').waitFor()
  await page.getByRole('button', { name: '删除范文' }).click()
  await page.reload()
  await page.getByPlaceholder('请撰写范文').fill('您好，')
  // For a while, the server does not ask for essays.
  await page.route('**/essayCollect/speech/essays*', route => route.fulfill({ json: { code: '0', data: [] } }), { times: 1 })
  await page.reload()
  await page.getByText('暂无征集').waitFor()
  await page.reload()
  await page.getByRole('button', { name: '语音输入' }).click()
  await page.getByRole('button', { name: '点击开始说话' }).dblclick({ delay: 100 })
  await page.waitForTimeout(1500)
  await page.getByRole('button', { name: '点击结束' }).click()
  const spoken = await page.getByPlaceholder('请输入内容').inputValue()
  await page.getByRole('button', { name: '确认输入' }).click()
  await expect.poll(() => page.getByPlaceholder('请撰写范文').inputValue()).toBe(`您好，${spoken}`)
  await page.getByRole('button', { name: '返回' }).last().click()
  await page.getByText('您的范文尚未提交').waitFor()
  await page.getByRole('button', { name: '取消' }).click()
  await page.getByText('提交', { exact: true }).click()
  await page.getByText('提交成功').waitFor()
  // Whichever way the user closes the message of success, the form is gone, so nothing can be sent twice.
  await page.goBack()
  await waitForTopPage(page, '/plapp-aicard/essay/myEssay')
  const essay = page.locator('article').filter({ hasText: spoken })
  await essay.getByText('待处理').waitFor()
  await essay.getByRole('button', { name: '点击编辑' }).click()
  await page.getByPlaceholder('请输入内容').fill(`${spoken}，慢走`)
  await page.getByRole('button', { name: '保存' }).click()
  await essay.getByText(`${spoken}，慢走`).waitFor()

  // The user leaves the form before the server has answered.
  await page.getByText('去贡献').click()
  await page.getByPlaceholder('请撰写范文').fill('这里步行五分钟就到地铁站')
  const answer = await holdRequests(page, '**/essayCollect/commit*')
  await page.getByText('提交', { exact: true }).click()
  await page.goBack()
  await waitForTopPage(page, '/plapp-aicard/essay/myEssay')
  await answer()
  await page.getByText('去贡献').click()
  await expect.poll(() => page.getByPlaceholder('请撰写范文').inputValue()).toBe('')
  await page.goBack()

  await page.getByRole('button', { name: '返回' }).last().click()
  await waitForTopPage(page, '/plapp-aicard/essay/essayList')
  await page.locator('article').filter({ hasText: '未学' }).first().click()
  await page.getByRole('button', { name: '开始学习' }).click()
  const screen = await page.evaluateHandle(() => {
    const changes: string[] = []
    const request = async () => {
      changes.push('stays on')
      return { release: () => changes.push('may go off') }
    }
    Object.defineProperty(navigator, 'wakeLock', { value: { request } })
    return changes
  })
  const read = async (ms: number) => {
    await page.getByRole('button', { name: '点击开始说话' }).click()
    await page.waitForTimeout(ms)
    await page.getByRole('button', { name: '点击结束' }).click()
  }
  await read(200)
  await page.getByText('录音时长过短').waitFor()
  await read(1500)
  await expect.poll(() => screen.jsonValue()).toEqual(['stays on', 'may go off', 'stays on'])
  await page.route('**/app/essay/study*', async (route) => {
    await setLocked(page, true)
    await setLocked(page, false)
    await page.goBack()
    await page.getByRole('dialog', { name: '录音' }).waitFor({ state: 'hidden' })
    await route.fulfill({ json: { code: '1', msg: '服务器开小差了', data: null } })
  }, { times: 1 })
  await page.getByRole('button', { name: '提交' }).click()
  await page.getByText('提交失败，请重试').waitFor()
  await page.getByRole('button', { name: '开始学习' }).click()
  await page.getByRole('button', { name: '提交' }).click()
  await page.getByText('提交成功').waitFor()
  await page.getByText('我的学习记录').waitFor()
})
