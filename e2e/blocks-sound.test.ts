import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { goTo, openApp, openSignedIn, useApp } from './app'

useApp()

async function openBlock(address: string) {
  const page = await openApp(`gallery.html#/${address}`, { permissions: ['microphone'] })
  page.setDefaultTimeout(15000)
  return page
}
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const clock = (page: Page, text: string) => page.getByText(text, { exact: true }).first().waitFor()

it('seeks exactly, sends "ended" without "pause" at the end, and "pause" if playback is blocked', async () => {
  const page = await openSignedIn()
  await page.waitForFunction(() => (globalThis as any).ftr.appData.plAudioCtx)
  const heard = await page.evaluate(async () => {
    const player = (globalThis as any).ftr.appData.plAudioCtx
    const events: string[] = []
    for (const event of ['ready', 'play', 'pause', 'stop', 'ended', 'error'])
      player.on(event, () => events.push(event))
    const next = (event: string) => new Promise<void>((resolve) => {
      const stop = player.on(event, () => {
        stop()
        resolve()
      })
    })
    player.src = '/files/speech.mp3'
    player.startTime = 12.345
    player.seek(180.9)
    await next('ready')
    const sought = player.position
    player.play()
    await next('ended')
    player.stop()
    const start = player.position
    HTMLMediaElement.prototype.play = async () => {
      throw new DOMException('no tap', 'NotAllowedError')
    }
    player.play()
    await next('pause')
    return { events, sought, start }
  })
  expect(heard).toEqual({ events: ['ready', 'play', 'ended', 'stop', 'pause'], sought: 180.9, start: 12.345 })
})

it('plays one recording at a time, and shows the length of a new recording', async () => {
  const page = await openBlock('AudioBar')
  const rows = page.locator('section section', { hasText: 'of which one is heard' })
  await rows.getByRole('button', { name: '播放' }).first().click()
  await rows.getByText('00:01').waitFor()
  await rows.getByRole('button', { name: '播放' }).last().click()
  await expect.poll(() => rows.getByRole('button').evaluateAll(all => all.map(one => one.getAttribute('aria-label')))).toEqual(['播放', '播放', '暂停'])
  await expect.poll(() => rows.getByText('03:01').count()).toBe(2)

  const video = await page.evaluateHandle(() => document.body.appendChild(Object.assign(document.createElement('video'), { src: '/files/camera.mp4', loop: true })))
  await video.evaluate(video => video.play())
  await rows.getByRole('button', { name: '暂停' }).waitFor({ state: 'detached' })
  await button(page, '录音').click()
  await expect.poll(() => video.evaluate(video => video.paused)).toBe(true)
  // On a busy machine, the test may stop the recording later than after 2 s.
  await button(page, /停止 [2-9]s/).click()
  const recorded = page.locator('section section', { hasText: 'just recorded' })
  await recorded.getByText(/00:0[2-9]/).waitFor()
  await recorded.getByRole('button', { name: '播放' }).click()
  await recorded.getByRole('button', { name: '暂停' }).waitFor()
  await recorded.getByRole('button', { name: '播放' }).waitFor()
})

it('stops at the end of an excerpt, and plays it again from its start', async () => {
  const page = await openBlock('HitSheet')
  await page.evaluate(() => {
    const { pause, play } = HTMLMediaElement.prototype
    const noted: number[] = Object.assign(globalThis, { noted: [] }).noted
    Object.assign(HTMLMediaElement.prototype, {
      play(this: HTMLMediaElement) {
        noted.push(this.currentTime)
        return play.call(this)
      },
      pause(this: HTMLMediaElement) {
        if (!this.paused)
          noted.push(this.currentTime)
        pause.call(this)
      },
    })
  })
  await button(page, 'preview').click()
  await page.getByText('#教育配套').waitFor()
  await button(page, '播放').click()
  await clock(page, '00:06')
  await button(page, '播放').click()
  await button(page, '暂停').waitFor()
  const [from, to, again] = await page.evaluate(() => (globalThis as any).noted)
  expect([from, again]).toEqual([25.093, 25.093])
  expect(to).toBeGreaterThanOrEqual(32.658)
  expect(to).toBeLessThan(33.1)
})

it('stops the sound when the user goes to the next hit, even in the same sentence', async () => {
  const page = await openBlock('HitSheet')
  await page.route('**/speech:hitList*', async (route) => {
    const reply = await (await route.fetch()).json()
    await route.fulfill({ json: { ...reply, data: [...reply.data, ...reply.data] } })
  })
  await button(page, 'risk').click()
  await button(page, '播放').click()
  await button(page, '暂停').waitFor()
  await button(page, '下一段').click()
  await button(page, '播放').waitFor({ timeout: 2000 })
})

it('shows feedback as sent only after the server accepts it, and HTML as plain text', async () => {
  const page = await openBlock('HitSheet')
  await page.route('**/audio/nlp-mark*', route => route.fulfill({ json: { code: '1', msg: '暂不能反馈', data: null } }), { times: 2 })
  await button(page, 'fragments').click()
  await button(page, '赞').click()
  await page.getByText('暂不能反馈').waitFor()
  const words = page.getByPlaceholder('请描述本次遇到的问题')
  await button(page, '踩').click()
  await words.fill('没听清')
  await button(page, '取消').click()
  await words.waitFor({ state: 'hidden' })
  await button(page, 'fragments').click()
  await button(page, '踩').click()
  expect(await words.inputValue()).toBe('')
  await words.fill('不是这句')
  await button(page, '提交反馈').click()
  await page.getByText('暂不能反馈').waitFor()
  expect(await words.inputValue()).toBe('不是这句')
  expect(await page.getByText('已反馈').count()).toBe(0)
  await button(page, '提交反馈').click()
  await button(page, '完成').click()
  await page.getByText('感谢你的反馈').waitFor({ state: 'hidden' })

  await button(page, 'long').click()
  await page.getByText('学区 <b>文本</b>').waitFor()
  expect(await page.locator('p b').count()).toBe(0)
})

it('plays a transcript from the tapped sentence, and renders only the rows near the screen', async () => {
  const page = await openBlock('TranscriptView?id=2004')
  await page.getByText('190:31').waitFor()
  expect(await page.locator('article').count()).toBeLessThan(40)
  const slider = page.getByRole('slider')
  await slider.fill('11400000')
  await page.getByText('03:10:0').first().waitFor()
  expect(await slider.getAttribute('aria-valuetext')).toMatch(/^190:\d\d$/)
  const sentence = page.locator('article', { hasText: '门口有鞋套' })
  await page.locator('article').first().locator('xpath=../../..').evaluate(list => list.scrollTop = list.scrollHeight)
  await sentence.locator('p').click()
  await sentence.locator('[aria-current=true]').waitFor()
  await clock(page, '190:30')
  await page.locator('article').first().locator('xpath=../../..').evaluate(list => list.scrollTop = 0)
  await sentence.waitFor({ state: 'detached' })
  await button(page, '定位').click()
  await sentence.waitFor()
})

it('lets managers edit the words of a talk point, with approval if required, and review risks', async () => {
  const page = await openBlock('HitSheet')
  await button(page, 'risk').click()
  await button(page, '赞').waitFor()
  expect(await button(page, '有效风控').count()).toBe(0)
  await page.reload()
  await button(page, 'open').click()
  await page.getByText('修改提示词').waitFor()
  expect(await page.getByText('新增').count()).toBe(0)
  await button(page, '取消').click()

  await button(page, 'as manager').click()
  await page.getByText('修改', { exact: true }).click()
  await page.getByText('新增').first().click()
  await button(page, '确定').last().click()
  await page.getByText('提示词不能为空').waitFor()
  await page.getByPlaceholder('请输入提示词').fill('重点小学')
  await button(page, '确定').last().click()
  await button(page, '删除学区').dblclick({ delay: 100 })
  await button(page, '确定').click()
  await page.getByText('修改提示词').waitFor({ state: 'hidden' })
  const words = page.locator('section section section li')
  await expect.poll(() => words.allInnerTexts()).toEqual(['实验小学', '云栖中学', '重点小学', '不确定'])

  await button(page, 'with approval').click()
  await button(page, '确定').click()
  await page.getByText('模型审批已发起').waitFor()
  await button(page, '确定').click()
  await button(page, 'with approval').click()
  await page.getByText('模型正在审批中').waitFor()
  await button(page, '确定').click()

  await button(page, 'risk').click()
  await button(page, '无效风控').click()
  await page.getByText('操作成功').waitFor()
  expect(await button(page, '有效风控').count()).toBe(0)
})

it('turns speech into text, unless the user cancels', async () => {
  const page = await openBlock('Dictation')
  await button(page, '点击开始说话').click()
  await page.getByText('最近一周').waitFor()
  await button(page, '取消').click()
  expect(await page.getByText('最近一周').count()).toBe(0)
  await button(page, '点击开始说话').click()
  await page.getByText('这位客户关心学区和地铁').waitFor()
  await button(page, '点击结束').click()
  await button(page, '点击开始说话').waitFor()
  await page.getByText('这位客户关心学区和地铁').waitFor()
  await button(page, '点击开始说话').evaluate(async (once: HTMLElement) => {
    once.click()
    while (once.textContent?.trim() !== '点击结束')
      await new Promise(requestAnimationFrame)
    once.click()
  })
  await page.getByText('未识别到内容，请重试').waitFor()
})

it('plays a camera video as a stream, and as a file from the tenth second on', async () => {
  const page = await openBlock('HlsVideoPlayer')
  const time = () => page.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth && video.currentTime)
  await expect.poll(time).toBeGreaterThan(0.1)
  // The browser reports that it can play the stream, but it can't. So the app must play it with its own code.
  expect(await page.locator('video').evaluate((video: HTMLVideoElement) => video.currentSrc)).toContain('blob:')
  await button(page, '40 s').click()
  await expect.poll(time).toBeGreaterThan(40)
  expect(await time()).toBeLessThan(50)
  await button(page, 'file').click()
  await expect.poll(time).toSatisfy(at => at >= 10 && at < 20)
  await button(page, '40 s').click()
  await expect.poll(time).toBeGreaterThan(50)
})

it('starts the video at the next tap when autoplay is blocked', async () => {
  const page = await openBlock('AppButton')
  await page.evaluate(() => void Object.defineProperty(HTMLVideoElement.prototype, 'autoplay', { get: () => false, set() {} }))
  await goTo(page, '/HlsVideoPlayer')
  const video = page.locator('video')
  await expect.poll(() => video.evaluate((video: HTMLVideoElement) => video.readyState)).toBeGreaterThan(1)
  expect(await video.evaluate((video: HTMLVideoElement) => video.paused)).toBe(true)
  await button(page, '40 s').click()
  await expect.poll(() => video.evaluate((video: HTMLVideoElement) => video.paused)).toBe(false)
})
