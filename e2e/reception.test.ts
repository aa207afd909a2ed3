import { expect, it } from 'vitest'
import { toTime } from '@/utils/date'
import { expectErrors, holdRequests, openSignedIn, setLocked, useApp, waitForTopPage } from './app'

useApp()

it('shows the front desk and the consultant the same reception from start to end', async () => {
  const desk = await openSignedIn('/plapp-aicard/control/index', '13600002114')
  const consultant = await openSignedIn('/plapp-aicard/receive/index')
  for (const name of ['下一步', '下一步', '下一步', '我已知晓', '忽略提醒'])
    await consultant.getByRole('button', { name }).click()
  await consultant.getByText('暂无接待，休息一下~').waitFor()

  const row = desk.getByRole('article', { name: '陈婉清' })
  await desk.clock.install()
  await row.getByRole('button', { name: '开始接待' }).click()
  const dialog = desk.getByRole('dialog')
  await dialog.getByText('确认开始销售顾问【陈婉清】的本次接待').waitFor()
  // The clerk is called away, and answers ten minutes later.
  await desk.clock.fastForward('10:00')
  const now = await desk.evaluate(() => Date.now())
  const [start] = await Promise.all([desk.waitForRequest('**/visit/manager/start*'), dialog.getByRole('button', { name: '开始接待' }).click()])
  expect(toTime(start.postDataJSON().startVisitTime)).toBeGreaterThan(now - 60000)
  await row.getByText('录音开启中').waitFor()
  await desk.getByRole('button', { name: '忽略' }).click()
  await row.getByText('正在接待中...').waitFor()

  await consultant.getByRole('button', { name: '结束接待' }).click()
  await consultant.getByRole('button', { name: '确定' }).click()
  await consultant.getByText('提交成功').waitFor()
  await consultant.getByText('暂无接待，休息一下~').waitFor()
  await row.getByRole('button', { name: '开始接待' }).waitFor({ timeout: 15000 })

  // The reception that has just ended is also the first one in the list, and has no recording yet.
  const listed = consultant.waitForResponse('**/virtually/visit/record')
  await consultant.getByRole('tab', { name: '接待记录' }).click()
  const records = consultant.getByRole('article')
  await records.nth(1).getByText('暂无录音').waitFor()

  const { content: [, former] } = (await (await listed).json()).data
  await records.nth(1).getByRole('button', { name: '修改接待时间' }).click()
  await consultant.getByRole('button', { name: '取消' }).click()
  await records.nth(2).getByRole('button', { name: '修改接待时间' }).click()
  await consultant.getByRole('dialog').getByText(former.endVisitTime.slice(0, 16).replaceAll('-', '/')).waitFor()

  // The user corrects the end of the reception to the same minute as its start.
  await consultant.getByRole('button', { name: /^结束时间/ }).click()
  const wheels = consultant.locator('.van-picker-column')
  for (const wheel of [wheels.nth(3), wheels.nth(4)])
    await wheel.getByRole('button').first().click()
  await consultant.getByRole('button', { name: '确定' }).click()
  await consultant.getByRole('button', { name: '确认修改' }).click()
  await records.nth(2).getByText(/(\d\d:\d\d) - .*\1/).waitFor()

  await consultant.getByRole('tab', { name: '开始接待' }).click()
  await consultant.getByRole('button', { name: '开始接待' }).click()
  await consultant.getByText('正在接待中...').waitFor()
})

it('offers a visit order for each started reception, ends receptions, and sends reminders to reconnect a badge', async () => {
  const desk = await openSignedIn('/plapp-aicard/control/index', '13600002114')
  const row = (name: string) => desk.getByRole('article', { name })
  async function press(action: '开始接待' | '结束接待', name: string) {
    await row(name).getByRole('button', { name: action }).click()
    await desk.getByRole('dialog').getByRole('button', { name: action, exact: true }).click()
  }
  const answer = await holdRequests(desk, '**/visit/manager/start*', 2)
  for (const name of ['韩立新', '罗小曼']) {
    await press('开始接待', name)
    await desk.getByRole('dialog').waitFor({ state: 'hidden' })
  }
  let count = 0
  const bothStarted = desk.waitForResponse(reply => reply.url().includes('/visit/manager/start') && ++count === 2)
  await setLocked(desk, true)
  await answer()
  await bothStarted
  await setLocked(desk, false)
  await desk.getByRole('button', { name: '忽略' }).click()
  expectErrors('net::ERR_FAILED')
  await desk.route('**/licensed-estates*', route => route.abort(), { times: 1 })
  await desk.getByRole('button', { name: '前往创建' }).click()
  await desk.getByText('网络开小差～').waitFor()
  await desk.getByRole('button', { name: '前往创建' }).click()
  await waitForTopPage(desk, '/plapp-aicard/visitorOrder/next')
  await desk.goBack()

  await press('结束接待', '韩立新')
  await row('韩立新').getByRole('button', { name: '开始接待' }).waitFor()
  await row('罗小曼').getByText('正在接待中...').waitFor()
  await row('沈立').getByRole('button', { name: '提醒重连' }).click()
  await desk.getByText('提醒成功').waitFor()
  await desk.getByRole('button', { name: '操作记录' }).click()
  await desk.getByRole('listitem').filter({ hasText: '韩立新' }).first().getByText(/:\d\d - \d\d:/).waitFor()
  await desk.goBack()
  await row('沈立').getByText('工牌在线').waitFor()

  // 韩立新's badge starts only when the clerk is already writing the visit order of the other customer.
  await press('结束接待', '罗小曼')
  const answerLate = await holdRequests(desk, '**/visit/manager/start*', 1)
  await press('开始接待', '韩立新')
  await press('开始接待', '罗小曼')
  await desk.getByRole('button', { name: '前往创建' }).click()
  await waitForTopPage(desk, '/plapp-aicard/visitorOrder/next')
  await Promise.all([desk.waitForRequest('**/consultant/status*'), answerLate()])
  await desk.goBack()
  await desk.getByRole('button', { name: '前往创建' }).click()
  await desk.waitForURL(/visitorOrder\/next\?id=107/)
})

it('returns from the console to the badge page after a reload, and opens it only once', async () => {
  const badges = '/plapp-aicard/aiCard/cardList'
  const desk = await openSignedIn(badges, '13600002114')
  await desk.getByText('控制台').click()
  await waitForTopPage(desk, '/plapp-aicard/control/index')
  await desk.reload()
  await desk.getByRole('button', { name: '返回' }).click()
  await waitForTopPage(desk, badges)
  expect(await desk.evaluate(() => history.state.beneath)).toEqual([])
})

it('pins the page when the user accepts the suggestion, even if another phone has pinned it', async () => {
  for (const _ of ['first phone', 'second phone']) {
    const page = await openSignedIn('/plapp-aicard/receive/index')
    for (const name of ['下一步', '下一步', '下一步', '我已知晓', '添加置顶'])
      await page.getByRole('button', { name }).click()
    await page.getByText('置顶成功', { exact: true }).waitFor()
  }
})
