import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { assessmentsIn } from '../server/assessment/assessments'
import { changesIn } from '../server/assessment/meetingRecords'
import { meetings, meetingsOn, visitToDiscuss } from '../server/assessment/meetings'
import { choices } from '../server/customers/customers'
import { goTo, holdRequests, openApp, openSignedIn, topPage, useApp, waitForTopPage } from './app'

useApp()

const MEETING = '/plapp-beta/guest-reception-sop/index'
const button = (page: Page, name: string | RegExp) => topPage(page).getByRole('button', { name, exact: true })
const FIRST_PAGE = 15
const { customer } = assessmentsIn('501').slice(0, FIRST_PAGE).find(({ customer }) => !meetingsOn(customer).length && visitToDiscuss(customer)?.recordingIds.length)!
const meetingAt = (stage: number, type: number) => `${MEETING}?id=${customer.id}&customerId=${customer.dizevId}&visitId=${visitToDiscuss(customer)!.id}&stage=${stage}&type=${type}`

it('records a whole meeting, despite failed requests and a reload', async () => {
  const page = await openSignedIn(undefined, '13600002104')
  await button(page, '更多').click()
  await button(page, '盘客').click()
  await page.locator('article', { hasText: customer.name }).locator('strong').first().click()
  await button(page, '语音盘客').click()
  await waitForTopPage(page, MEETING)
  const recording = page.getByLabel('正在录音')
  await recording.waitFor()
  await page.getByText('00:02').waitFor()

  const refuseUploads = () => page.route('**/file/upload:pre*', route => route.fulfill({ json: { code: '1', msg: '存储空间不足', data: null } }))
  await refuseUploads()
  await button(page, '继续').click()
  await page.getByText('上传失败').waitFor()
  await page.reload()
  await page.getByText('本阶段录音已结束').waitFor()
  await page.getByText('录音待上传').waitFor()
  expect(await recording.count()).toBe(0)

  await page.unroute('**/file/upload:pre*')
  let sentByItself = false
  page.waitForResponse('**/upload/complete*').then(() => sentByItself = true)
  // An upload that has already begun is still refused, so the test makes the app try again.
  await expect.poll(async () => {
    await page.evaluate(() => dispatchEvent(new Event('online')))
    return sentByItself
  }).toBe(true)
  await refuseUploads()
  await button(page, '继续').click()
  await page.getByRole('heading', { name: '客户画像' }).waitFor()
  await page.unroute('**/file/upload:pre*')
  await recording.waitFor()
  await page.reload()
  await page.getByRole('heading', { name: '客户画像' }).waitFor()
  await recording.waitFor()
  await page.route('**/sop/v2/submit*', route => route.fulfill({ json: { code: '1', msg: '服务器繁忙', data: null } }))
  await button(page, '继续').click()
  await page.getByText('服务器繁忙').waitFor()
  await page.unroute('**/sop/v2/submit*')
  await page.route('**/sop/v2/detail/*', route => route.fulfill({ json: { code: '1', msg: '服务器繁忙', data: null } }), { times: 1 })
  await button(page, '继续').click()
  await button(page, '点击重试').click()
  await page.getByText('正在生成盘客记录').waitFor()

  await button(page, '盘客录音').click()
  await button(page, '播放').click()
  await page.locator('[aria-current=true]', { hasText: customer.name }).waitFor()
})

it('sends new recordings for each meeting, even if the answer for the previous one was lost', async () => {
  const page = await openSignedIn(undefined, '13600002104')
  const home = new URL(page.url()).hash.slice(1)
  const files: string[] = []
  page.on('request', request => request.url().includes('/sop/v2/submit') && files.push(request.postDataJSON().fileId))
  const recordStage = async () => {
    await goTo(page, meetingAt(1, 3))
    await page.getByText('00:03').waitFor()
    await button(page, '继续').click()
  }
  const recordBothStages = async () => {
    await recordStage()
    await page.getByRole('heading', { name: '客户画像' }).waitFor()
    await page.getByLabel('正在录音').waitFor()
  }
  const loseAnswer = () => page.route('**/sop/v2/submit*', async (route) => {
    await route.fetch()
    await route.fulfill({ json: { code: '1', msg: '请求超时', data: null } })
  }, { times: 1 })
  const close = async () => {
    await page.goBack()
    await page.getByRole('button', { name: '关闭盘客' }).click()
    await waitForTopPage(page, home)
  }

  await loseAnswer()
  await recordStage()
  await page.getByText('请求超时').waitFor()
  await close()

  // A meeting that is closed during its upload is not sent.
  const upload = '**/upload/complete*'
  const finishUpload = await holdRequests(page, upload, 1)
  await Promise.all([page.waitForRequest(upload), recordStage()])
  await close()
  // By then, the next meeting already has a recording of this stage, too.
  page.waitForRequest('**/file/upload:pre*').then(finishUpload)

  await recordBothStages()
  await loseAnswer()
  await button(page, '继续').click()
  await page.getByText('请求超时').waitFor()
  await close()

  await recordBothStages()
  // The user goes back before the record's page has opened. It opens at the next tap, without a new recording.
  const code = '**/assets/*.js'
  const arrive = await holdRequests(page, code)
  await Promise.all([page.waitForRequest(code), button(page, '继续').click()])
  await page.goBack()
  await arrive()
  await button(page, '继续').click()
  await page.getByText('正在生成盘客记录').waitFor()
  expect(new Set(files).size).toBe(5)
})

it.each(['**/upload/complete*', '**/sop/v2/submit*'])('goes on with the same recording if the user leaves the meeting during %s and comes back', async (request) => {
  const page = await openSignedIn(undefined, '13600002104')
  const home = new URL(page.url()).hash.slice(1)
  await goTo(page, meetingAt(1, 3))
  await page.getByText('00:03').waitFor()
  const answer = await holdRequests(page, request, 1)
  await Promise.all([page.waitForRequest(request), button(page, '继续').click()])
  await goTo(page, home)
  await waitForTopPage(page, home)
  await goTo(page, meetingAt(1, 3))
  await page.getByText('本阶段录音已结束').waitFor()
  await answer()
  await button(page, '继续').click()
  await page.getByRole('heading', { name: '客户画像' }).waitFor()
})

it('finishes a meeting that the user has left during its last upload, even if they now hold one without a recording', async () => {
  const page = await openSignedIn(undefined, '13600002104')
  const home = new URL(page.url()).hash.slice(1)
  await goTo(page, meetingAt(2, 3))
  await page.getByText('00:03').waitFor()
  const upload = '**/upload/complete*'
  const finishUpload = await holdRequests(page, upload, 1)
  await Promise.all([page.waitForRequest(upload), button(page, '继续').click()])
  await goTo(page, home)
  await waitForTopPage(page, home)
  await goTo(page, meetingAt(1, 4))
  await waitForTopPage(page, MEETING)
  await Promise.all([page.waitForRequest('**/sop/v2/submit*'), finishUpload()])
})

it('keeps the recording when the microphone stops during a meeting', async () => {
  const page = await openSignedIn(undefined, '13600002104')
  await page.evaluate(() => {
    const getMedia = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
    navigator.mediaDevices.getUserMedia = async (constraints) => {
      const sound = await getMedia(constraints)
      setTimeout(() => sound.getTracks().forEach(track => track.stop()), 2000)
      return sound
    }
  })
  await goTo(page, meetingAt(1, 3))
  await page.getByText('录音待上传').waitFor()
  await button(page, '继续').click()
  await page.getByRole('heading', { name: '客户画像' }).waitFor()
})

it('turns the microphone off if the meeting was closed before the recording had begun', async () => {
  const page = await openSignedIn(undefined, '13600002104')
  const home = new URL(page.url()).hash.slice(1)
  await page.context().grantPermissions(['microphone'])
  const tracks = await page.evaluateHandle(() => {
    const tracks: MediaStreamTrack[] = []
    const getMedia = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
    navigator.mediaDevices.getUserMedia = async (constraints) => {
      await new Promise(resolve => setTimeout(resolve, 2000))
      const sound = await getMedia(constraints)
      tracks.push(...sound.getTracks())
      return sound
    }
    return tracks
  })
  await goTo(page, meetingAt(1, 3))
  await waitForTopPage(page, MEETING)
  await goTo(page, home)
  await waitForTopPage(page, home)
  await expect.poll(() => tracks.evaluate(tracks => tracks.map(({ readyState }) => readyState))).toEqual(['ended'])
})

it('loads the recording of the reception again after an error', async () => {
  const page = await openSignedIn(undefined, '13600002104')
  for (const path of ['**/rhetoric-comparison/cut*', '**/visit/audios/*'])
    await page.route(path, route => route.fulfill({ json: { code: '1', msg: '服务器繁忙', data: null } }), { times: 1 })
  await goTo(page, meetingAt(1, 4))
  await button(page, '接待回溯').first().click()
  await page.getByRole('button', { name: '点击重试' }).click()
  await page.getByRole('button', { name: '播放' }).waitFor()
  await page.getByRole('button', { name: '关闭' }).click()
  await button(page, '接待录音').click()
  await waitForTopPage(page, '/plapp-aicard/resouce/detail')
})

it('shows a passage\'s rating only after it is saved, and offers to share a perfect passage', async () => {
  const page = await openApp('gallery.html#/ReceptionReview')
  const perfect = page.getByRole('button', { name: '非常完美' })
  await page.route('**/dizev/sop/evaluate*', route => route.fulfill({ json: { code: '1', msg: '评价失败', data: null } }), { times: 1 })
  await perfect.click()
  await page.getByText('评价失败').waitFor()
  expect(await perfect.getAttribute('aria-pressed')).toBe('false')
  await perfect.click()
  await page.getByRole('button', { name: '去分享' }).click()
  await page.getByRole('heading', { name: '分享理由' }).waitFor()
  expect(await perfect.getAttribute('aria-pressed')).toBe('true')
})

it('saves an AI finding as a comment on the corrected answer, and opens the counted customers', async () => {
  const page = await openSignedIn(meetingAt(2, 4), '13600002104')
  const purpose = choices.purpose.find(purpose => purpose !== customer.profile.purpose)!
  await page.getByText(/^00:0[1-9]$/).waitFor()
  const begun = page.waitForRequest('**/sop/v2/submit*')
  await button(page, /^购房目的/).click()
  expect((await begun).postDataJSON().duration).toBe(0)
  const counted = await page.getByText('购房目的相同的客户一共').textContent()
  await page.getByRole('button', { name: '编辑' }).click()
  await page.getByRole('button', { name: purpose, exact: true }).click()
  await page.getByRole('button', { name: '确定' }).click()
  const comment = page.waitForRequest('**/comment/add*')
  await page.getByRole('button', { name: '设为评论' }).click()
  expect((await comment).postDataJSON().targetName).toBe(`购房目的: ${purpose}`)
  await page.route('**/customer/deep/excavation*', route => route.fulfill({ json: { code: '1', msg: '服务器繁忙', data: null } }), { times: 1 })
  await page.locator('section section', { hasText: '来源于客户中心' }).getByRole('button', { name: '重新挖掘' }).click()
  await page.getByText('服务器繁忙').waitFor()
  await page.getByText('来源于客户中心').click()
  await waitForTopPage(page, '/plapp-beta/guest-reception-sop/customerList')
  await topPage(page).getByText(counted!).waitFor()
})

it('keeps the buttons of a long answer in sight when the keyboard opens', async () => {
  const page = await openSignedIn(meetingAt(2, 4), '13600002104')
  await button(page, /^客户原话/).click()
  await page.getByRole('button', { name: '编辑' }).click()
  await page.getByRole('textbox').fill('孩子明年上学\n'.repeat(40))
  await page.evaluate(() => {
    Object.defineProperty(visualViewport, 'height', { value: 476 })
    visualViewport!.dispatchEvent(new Event('resize'))
  })
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByText('编辑成功').waitFor()
})

it('scrolls the transcript back to the playing passage when the user skips 15 seconds', async () => {
  const page = await openSignedIn(`/plapp-beta/guest-reception-sop/sop-audio?id=${meetings.find(({ stage }) => stage === 2)!.id}`)
  const first = topPage(page).getByText('00:00:00')
  await button(page, '播放').click()
  await button(page, '暂停').waitFor()
  await first.hover()
  await page.mouse.wheel(0, 5000)
  await first.waitFor({ state: 'detached' })
  await button(page, '前进15秒').click()
  await first.waitFor()
})

it('does not ask again about profile changes that the user has ignored', async () => {
  const { id, customerId } = meetings.find(meeting => !meeting.ignored && changesIn(meeting).length)!
  const page = await openSignedIn(`/plapp-beta/guest-reception-sop/record?id=${id}&tavoId=${customerId}`, '13600002104')
  await page.getByRole('button', { name: '忽略提醒' }).click()
  await page.getByText('忽略成功').waitFor()
  await page.reload()
  await button(page, /^AI识别到\d+个画像变动$/).waitFor()
  await page.waitForLoadState('networkidle')
  expect(await page.getByRole('dialog').count()).toBe(0)
})

it('returns to the previous page when the user goes back from a finished meeting', async () => {
  const page = await openSignedIn(undefined, '13600002104')
  const home = new URL(page.url()).hash.slice(1)
  await goTo(page, meetingAt(2, 4))
  await button(page, '结束盘客').click()
  await page.getByText('盘客完成').waitFor()
  await page.goBack()
  await waitForTopPage(page, home)
})

it('saves a meeting summary despite network loss, and merges edits from two phones', async () => {
  const { id, customerId } = meetings.find(({ ignored }) => ignored)!
  const record = async (page: Page) => {
    await goTo(page, `/plapp-beta/guest-reception-sop/record?id=${id}&tavoId=${customerId}`)
    return page.getByRole('textbox', { name: '盘客记录' })
  }
  const page = await openSignedIn(undefined, '13600002104')
  const home = new URL(page.url()).hash.slice(1)
  const first = await holdRequests(page, '**/sop/summary/edit*', 1)
  await Promise.all([page.waitForRequest('**/sop/summary/edit*'), (await record(page)).fill('先看学区')])
  await page.goBack()
  await waitForTopPage(page, home)
  const summary = await record(page)
  await expect.poll(() => summary.inputValue()).toBe('先看学区')
  await summary.fill('先看学区位置')
  await Promise.all([page.waitForResponse(answer => Boolean(answer.request().postData()?.includes('先看学区位置'))), first()])

  // The server refuses a request while the user corrects the summary.
  await page.route('**/sop/summary/edit*', route => route.fulfill({ json: { code: '1', msg: '服务器繁忙', data: null } }), { times: 1 })
  const half = await holdRequests(page, '**/sop/summary/edit*', 1)
  await Promise.all([page.waitForRequest('**/sop/summary/edit*'), summary.fill('先看好学区')])
  await summary.fill('先看好的学区，再定楼层')
  await half()
  await page.getByText('服务器繁忙').waitFor()
  await page.context().setOffline(true)
  await page.goBack()
  await waitForTopPage(page, home)
  await page.context().setOffline(false)
  await record(page)
  await expect.poll(() => summary.inputValue()).toBe('先看好的学区，再定楼层')
  const elsewhere = await record(await openSignedIn(undefined, '13600002104'))
  await expect.poll(() => elsewhere.inputValue()).toBe('先看好的学区，再定楼层')

  const writes = (words: string) => Promise.all([elsewhere.page().waitForResponse('**/sop/summary/edit*'), elsewhere.fill(words)])
  const standsForBoth = async (words: string) => {
    await expect.poll(() => summary.inputValue()).toBe(words)
    await expect.poll(async () => {
      await elsewhere.blur()
      await elsewhere.focus()
      return elsewhere.inputValue()
    }).toBe(words)
  }
  await writes('先看楼层')
  await summary.focus()
  await expect.poll(() => summary.inputValue()).toBe('先看楼层')
  // The user saves another text on a second phone, while the cursor is in the field on this phone.
  await writes('先看高楼层')
  await summary.press('End')
  await summary.pressSequentially('，再看学区', { delay: 50 })
  await standsForBoth('先看高楼层，再看学区')

  await page.context().setOffline(true)
  await summary.fill('先看高楼层，再看学区\n周日')
  await page.getByText('网络开小差～').waitFor()
  await writes('先看四房')
  // The network comes back while the user is typing.
  const answer = await holdRequests(page, '**/sop/v2/detail/*')
  const saved = page.waitForResponse('**/sop/summary/edit*')
  await page.context().setOffline(false)
  await summary.fill('先看高楼层，再看学区\n周日复访')
  await answer()
  await saved
  await standsForBoth('先看四房\n周日复访')

  // The server saves a new line, but the network breaks before its answer.
  await page.route('**/sop/summary/edit*', async (route) => {
    await route.fetch()
    await page.context().setOffline(true)
    await route.abort('internetdisconnected')
  }, { times: 1 })
  await Promise.all([page.waitForEvent('requestfailed'), summary.fill('先看四房\n周日复访\n带合同')])
  await page.goBack()
  await waitForTopPage(page, home)
  await page.context().setOffline(false)
  await Promise.all([page.waitForResponse('**/sop/summary/edit*'), record(page)])
  expect(await summary.inputValue()).toBe('先看四房\n周日复访\n带合同')
})
