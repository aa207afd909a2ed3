import type { Page } from 'playwright-core'
import type { Customer } from '../server/customers/customers'
import { expect, it } from 'vitest'
import { personOf } from '../server/account/people'
import { customers } from '../server/customers/customers'
import { todosOf } from '../server/customers/customerTodos'
import { visitsBy } from '../server/customers/customerVisits'
import { goTo, holdRequests, openSignedIn, setLocked, useApp, waitForTopPage } from './app'
import { drag } from './touch'

useApp()

const DETAIL = '/plapp-customer/detail/index'
const manager = '13600002108'

const heard = (customer: Customer) => visitsBy(customer).filter(({ recordingIds }) => recordingIds.length)
const completeCustomers = customers.filter(({ valid, dizevId, zeVovozId }) => valid && dizevId && zeVovozId)
const ofConsultant = (id: string) => completeCustomers.filter(({ consultantId }) => consultantId === id)
const [mine, other] = ofConsultant('101').filter(customer => heard(customer).length > 1 && !customer.followers.length && !todosOf(customer).length)
const unheard = ofConsultant('101').find(customer => !heard(customer).length)!

async function open({ id }: Customer, phone?: string): Promise<Page> {
  const page = await openSignedIn(`${DETAIL}?id=${id}`, phone)
  await page.getByRole('button', { name: '知道了' }).click()
  return page
}
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const card = (page: Page, title: string) => page.locator('section', { has: page.getByRole('heading', { name: title, exact: true }) }).last()
const focus = (page: Page) => page.locator('section', { has: page.getByRole('tab', { name: '客户关注点' }) }).last()
const sheet = (page: Page) => page.locator('.van-popup:visible').last()

it('reads the cards anew when the user comes back, even if they had put the phone away before the customer was there', async () => {
  const page = await openSignedIn()
  const answer = await holdRequests(page, '**/customer/customer/detail/*', 1)
  await goTo(page, `${DETAIL}?id=${mine!.id}`)
  await waitForTopPage(page, DETAIL)
  await setLocked(page, true)
  await answer()
  await focus(page).locator('ul li').first().waitFor()
  await Promise.all([page.waitForRequest('**/focus/tavo/list*'), setLocked(page, false)])
})

it('shows the focus points of the chosen visit, plays one, and saves comments on it', async () => {
  const page = await open(mine!)
  const points = focus(page).locator('ul li')
  const more = focus(page).getByRole('button', { name: /^更多关注点/ })
  const ofAll = await more.textContent()
  await focus(page).locator('ol li').nth(heard(mine!)[0]!.order).getByRole('button').first().click()
  await expect.poll(async () => await more.count() ? more.textContent() : '').not.toBe(ofAll)

  await points.first().getByRole('button').first().click()
  await button(page, '播放').click()
  await page.getByText('00:01', { exact: true }).waitFor()
  const badge = button(page, '全部评论')
  const before = Number(await badge.textContent())
  await button(page, '发送').click()
  await page.getByText('输入内容不能为空').waitFor()
  await page.getByLabel('评论', { exact: true }).fill(' <b>下次带资料</b> ')
  await button(page, '发送').click()
  await sheet(page).getByText('<b>下次带资料</b>', { exact: true }).waitFor()
  // The user closes the sheet before the server has answered.
  const answer = await holdRequests(page, '**/comment/add*')
  await page.getByLabel('评论', { exact: true }).fill('周末再来')
  await button(page, '发送').click()
  await page.goBack()
  await sheet(page).waitFor({ state: 'hidden' })
  await answer()
  await points.first().getByLabel('有评论').waitFor()
  await expect.poll(() => badge.textContent()).toBe(String(before + 2))

  await points.first().getByRole('button', { name: '删除' }).click()
  const deleted = await points.first().textContent()
  await button(page, '删除并提交反馈').click()
  await page.getByText('删除成功').waitFor()
  await expect.poll(() => points.first().textContent()).not.toBe(deleted)
})

it('draws only the comments near the screen when there are thousands', async () => {
  const page = await open(mine!)
  const comments = Array.from({ length: 2000 }, (_, at) => ({ id: String(at), commentatorName: '周启明', comments: `跟进${at}` }))
  await page.route('**/comment/list*', route => route.fulfill({ json: { code: '0', data: comments } }))
  await button(page, '全部评论').click()
  await sheet(page).getByText('全部评论 2000').waitFor()
  await sheet(page).getByText('跟进0', { exact: true }).waitFor()
  expect(await sheet(page).getByText(/^跟进/).count()).toBeLessThan(50)
})

it('keeps a customer field open, with its comment, when the network is lost', async () => {
  const page = await open(mine!)
  await card(page, '客户画像').getByText('购房目的', { exact: true }).click()
  await page.getByLabel('评论', { exact: true }).fill('周末再来看房')
  await page.context().setOffline(true)
  await button(page, '发送').click()
  await page.getByText('网络开小差～').waitFor()
  await page.context().setOffline(false)
  await button(page, '发送').click()
  await sheet(page).getByText('周末再来看房', { exact: true }).waitFor()

  await button(page, '编辑').click()
  await waitForTopPage(page, '/plapp-beta/third/customerTrimDetails/index')
  await page.context().setOffline(true)
  await page.goBack()
  await page.getByText('点击重试').waitFor()
  await page.context().setOffline(false)
  await sheet(page).getByText('周末再来看房', { exact: true }).waitFor()
})

it('plays a reception\'s recording at the second tap if it failed to load at first', async () => {
  const page = await openSignedIn()
  await page.route('**/segment/audio*', route => route.fulfill({ json: { code: '0', data: [{ fileUrl: { url: '/files/speech.mp3' } }] } }))
  await page.route('**/files/speech.mp3', route => route.abort('internetdisconnected'), { times: 1 })
  await goTo(page, `${DETAIL}?id=${mine!.id}`)
  await button(page, '知道了').click()
  const failed = page.waitForEvent('requestfailed')
  await card(page, '接待过程').getByRole('button', { name: '播放' }).click()
  await failed
  await card(page, '接待过程').getByRole('button', { name: '播放' }).click()
  await card(page, '接待过程').getByRole('button', { name: '暂停' }).waitFor()

  // Its animation rests while the user reads further down.
  await page.mouse.move(180, 700)
  await page.mouse.wheel(0, 2000)
  const drawing = () => card(page, '接待过程').locator('svg', { has: page.locator('clipPath') }).innerHTML()
  await expect.poll(async () => {
    const before = await drawing()
    await page.waitForTimeout(100)
    return await drawing() === before
  }).toBe(true)
})

it('shows the action bar and empty messages when the server returns no data', async () => {
  const page = await openSignedIn()
  await page.route(/has-auth|focus\/tavo\/list|copy-tag/, route => route.fulfill({ json: { code: '0', data: null } }))
  await goTo(page, `${DETAIL}?id=${mine!.id}`)
  await button(page, '知道了').click()
  await focus(page).getByText('暂无客户关注点').waitFor()
  await button(page, '客户描摹').click()
  await page.getByText('暂无客户描摹').waitFor()
  await page.route('**/customer/sketch*', () => {})
  await button(page, 'AI白描').click()
  await page.getByRole('progressbar').waitFor()
})

it('shows a customer as followed only after the server accepts it', async () => {
  const page = await open(mine!)
  const star = page.locator('li .tabler-icon-star-filled')
  await button(page, '更多操作').click()
  await page.route('**/customer/customer/follow*', route => route.fulfill({ json: { code: '1', msg: '暂不能关注', data: null } }), { times: 1 })
  await button(page, '关注客户').click()
  await page.getByText('暂不能关注').waitFor()
  expect(await star.count()).toBe(0)
  await button(page, '关注客户').click()
  await star.waitFor()
  // A customer whom the user follows can't be marked as invalid.
  await button(page, '置为无效').click()
  await button(page, '关注客户').click()
  await star.waitFor({ state: 'detached' })
  await button(page, '置为无效').click()
  await button(page, '取消无效').waitFor()
})

it('lets a consultant unfollow a customer who is marked as invalid', async () => {
  const givenUp = customers.find(({ valid, estateId, consultantId, followers }) => !valid && estateId === '501' && followers.includes(consultantId))!
  const page = await open(givenUp, personOf(givenUp.consultantId)!.phone)
  await button(page, '更多操作').click()
  await button(page, '取消无效').click()
  await button(page, '关注客户').click()
  await page.locator('li .tabler-icon-star-filled').waitFor({ state: 'detached' })
  await button(page, '取消无效').click()
  await button(page, '置为无效').waitFor()
})

it('saves a memo with its reminder, and does not overwrite a memo that failed to load', async () => {
  const page = await open(other!)
  const writes: string[] = []
  page.on('request', request => request.method() === 'POST' && request.url().includes('/memo') && writes.push(request.url()))
  await page.route('**/memo/detail/*', route => route.fulfill({ json: { code: '1', msg: '读取失败', data: null } }))
  await button(page, '备忘提醒').click()
  await button(page, '读取失败，点击重试').waitFor()
  await page.unroute('**/memo/detail/*')
  await button(page, '关闭').click()
  expect(writes).toEqual([])

  await button(page, '备忘提醒').click()
  await page.getByLabel('备忘', { exact: true }).fill('周末回电')
  await button(page, '暂无设置提醒').click()
  await button(page, '确定').click()
  await button(page, '移除提醒').waitFor()
  await expect.poll(() => writes.length).toBeGreaterThan(0)
  await button(page, '关闭').click()
  await page.getByRole('img', { name: '有提醒' }).waitFor()
  await goTo(page, `${DETAIL}?id=${other!.id}&memo=1`)
  await expect.poll(() => page.getByLabel('备忘', { exact: true }).inputValue()).toBe('周末回电')
})

it('saves a memo written offline once the network returns, even after the customer was closed', async () => {
  const page = await open(mine!)
  await button(page, '备忘提醒').click()
  await page.getByLabel('备忘', { exact: true }).click()
  await page.context().setOffline(true)
  await page.getByLabel('备忘', { exact: true }).fill('周六带父母来')
  await button(page, '关闭').click()
  await page.goBack()
  await waitForTopPage(page, '/plapp-customer/customer/index')
  const saved = page.waitForResponse(response => response.request().method() === 'POST' && response.url().includes('/customer/memo'))
  await page.context().setOffline(false)
  expect(await (await saved).json()).toMatchObject({ code: '0' })
})

it('sends a memo only once when the user leaves the customer before the answer', async () => {
  const page = await open(mine!)
  const save = /customer\/memo(?:\?|$)/
  const answer = await holdRequests(page, save)
  let times = 0
  page.on('request', request => times += Number(save.test(request.url())))
  await button(page, '备忘提醒').click()
  await page.getByLabel('备忘', { exact: true }).fill('发户型图')
  await button(page, '关闭').click()
  await page.goBack()
  await waitForTopPage(page, '/plapp-customer/customer/index')
  await page.waitForTimeout(500)
  await answer()
  await page.waitForTimeout(500)
  expect(times).toBe(1)
})

it('shows changed customer data when the user returns from another page', async () => {
  const page = await open(mine!)
  const score = card(page, '服务分').locator('strong')
  await score.waitFor()
  const change = (path: string, changed: (data: any) => object) => page.route(path, async (route) => {
    const reply = await (await route.fetch()).json()
    await route.fulfill({ json: { ...reply, data: changed(reply.data) } })
  })
  await change('**/customer/visit/*', visits => visits.map((visit: object) => ({ ...visit, specialVisit: 1 })))
  await change('**/visit-score/card/info*', score => ({ ...score, serviceScore: 12 }))
  await change('**/setting/copy-tag*', ([name]) => [name, { ...name, id: '1', fieldName: '购房目的', fieldValue: '给女儿' }])
  await change('**/customer/detail/*', customer => ({ ...customer, tagClassList: [{ name: '', tags: [{ fieldId: 'tag_purpose', tagName: '购房目的', tagValue: '给女儿' }] }] }))
  await card(page, '客户画像').getByText('购房目的', { exact: true }).click()
  await button(page, '编辑').click()
  await waitForTopPage(page, '/plapp-beta/third/customerTrimDetails/index')
  await page.goBack()
  await sheet(page).getByText('给女儿').waitFor()
  await button(page, '关闭').click()
  await button(page, '特殊来访').waitFor()
  await expect.poll(() => score.textContent()).toBe('12')
  await button(page, '客户描摹').click()
  await sheet(page).getByText('购房目的：给女儿').waitFor()
})

it('copies the customer description without the lines that the user has hidden', async () => {
  const page = await open(mine!)
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await button(page, '客户描摹').click()
  // The list is still being read after the change of another line.
  const list = await holdRequests(page, /copy-tag/, 1)
  await Promise.all([page.waitForRequest(/copy-tag/), button(page, '隐藏首付比例').click()])
  const answer = await holdRequests(page, /hidden-field/)
  await button(page, '隐藏购房目的').click()
  await list()
  await page.waitForTimeout(300)
  await button(page, '显示购房目的').waitFor()
  await button(page, '一键复制').click()
  await page.getByText('已复制到粘贴板').waitFor()
  const copied = await page.evaluate(() => navigator.clipboard.readText())
  expect(copied).toContain('意向户型')
  expect(copied).not.toContain('购房目的')

  await answer()
  await page.reload()
  await button(page, '客户描摹').click()
  await button(page, '显示购房目的').waitFor()
})

it('opens the customer\'s recordings, visits and assessments', async () => {
  const page = await open(mine!)
  const { id, dizevId, zeVovozId } = mine!
  const visit = heard(mine!)[0]!
  const isOpen = (address: string) => page.waitForURL(url => decodeURIComponent(url.hash).startsWith(`#${address}`))
  await focus(page).locator('ol li').nth(visit.order).getByRole('button', { name: /^查看/ }).click()
  await isOpen(`/plapp-aicard/resouce/detail?id=${visit.recordingIds[0]}`)
  await page.goBack()
  await waitForTopPage(page, DETAIL)
  const behind = {
    绑定录音: `/plapp-aicard/customer-list/index?type=bind&cusId=${zeVovozId}`,
    特殊来访: `/plapp-aicard/customer-list/index?type=visiting&cusId=${zeVovozId}`,
    盘客记录: `/plapp-beta/third/customerTrimDetails/index?tavoId=${id}&customerId=${dizevId}`,
    查看录音: `/plapp-aicard/resouce/detail?id=${visit.recordingIds[0]}`,
  }
  await card(page, '客户画像').getByText('购房目的', { exact: true }).click()
  await sheet(page).getByRole('listitem').filter({ hasText: 'Dapplin' }).getByRole('button', { name: '查看举证' }).click()
  await isOpen('/plapp-beta/third/customerTrimDetails/index')
  await page.goBack()
  await waitForTopPage(page, DETAIL)
  await button(page, '关闭').click()
  for (const [name, address] of Object.entries(behind)) {
    await button(page, '更多').click()
    await sheet(page).getByRole('button', { name }).click()
    await isOpen(address)
    await page.goBack()
    await waitForTopPage(page, DETAIL)
  }
})

it('keeps the rearranged action bar after a reload', async () => {
  const page = await open(mine!)
  const bar = () => page.locator('nav button').allInnerTexts()
  await button(page, '更多').click()
  await button(page, '编辑').dblclick({ delay: 100 })
  await drag(sheet(page).getByText('编辑资料'), sheet(page).getByText('绑定录音'))
  await drag(sheet(page).getByText('查看录音'), sheet(page).getByText('客户描摹'))
  await button(page, '完成').click()
  await expect.poll(bar).toContain('查看录音')
  const arranged = await bar()
  expect(arranged).not.toContain('编辑资料')
  await page.reload()
  await button(page, '更多').waitFor()
  await expect.poll(bar).toEqual(arranged)
})

it('lets a manager replace the AI\'s score, and restore it', async () => {
  const page = await open(mine!, manager)
  const score = card(page, '服务分').locator('strong')
  const ownScore = await score.textContent()
  await button(page, `${ownScore} AI评定`).click()
  await page.getByLabel('人工校准').fill('150')
  await page.getByLabel('人工校准').press('5')
  expect(await page.getByLabel('人工校准').inputValue()).toBe('100')
  await page.getByLabel('人工校准').fill('9x1.5')
  await button(page, '确认').click()
  await sheet(page).getByText('91.5（方敏）').waitFor()
  await expect.poll(() => score.textContent()).toBe('91.5')
  // The manager closes the sheet before the server has answered.
  const answer = await holdRequests(page, '**/visit-score/card/reset*')
  await button(page, '重置').click()
  await page.goBack()
  await sheet(page).waitFor({ state: 'hidden' })
  await answer()
  await expect.poll(() => score.textContent()).toBe(ownScore)
  await button(page, `${ownScore} AI评定`).click()
  await sheet(page).getByText('重置人工评定（方敏）').waitFor()
})

it('lets the user finish a memo whose reminder is due', async () => {
  const due = ofConsultant('101').find(customer => todosOf(customer).map(({ linkCode }) => linkCode).join() === 'memo_reminder')!
  const page = await open(due)
  await button(page, '完成').click()
  await button(page, '完成').waitFor({ state: 'detached' })
  await page.reload()
  await card(page, '服务分').waitFor()
  expect(await page.getByLabel('备忘', { exact: true }).count()).toBe(0)
})

it('shows a reminder each time until the user ignores it', async () => {
  const reminded = ofConsultant('101').find(customer => todosOf(customer).map(({ linkCode }) => linkCode).join() === 'zevovoz_visit_new')!
  const page = await open(reminded)
  const ignore = button(page, '忽略提醒')
  await ignore.waitFor()
  await button(page, '关闭').click()
  await ignore.waitFor({ state: 'hidden' })
  await page.reload()
  await Promise.all([page.waitForResponse('**/todo/*/ignore*'), ignore.click()])
  await page.reload()
  await card(page, '服务分').waitFor()
  await page.waitForTimeout(500)
  expect(await ignore.count()).toBe(0)
})

it('shows a customer without recordings, with no score, focus points or risks', async () => {
  const page = await open(unheard)
  if (todosOf(unheard).length)
    await button(page, '忽略提醒').click()
  await card(page, '服务分').getByText('无评分').waitFor()
  await focus(page).getByText('暂无客户关注点').waitFor()
  await focus(page).getByText('客户抗性点').click()
  await focus(page).getByText('暂无客户抗性点').waitFor()
  expect(await card(page, '卖点触达').count()).toBe(0)
  expect(await card(page, '风控').count()).toBe(0)
})

it('refuses customers of other teams, and asks a teammate for permission to edit theirs', async () => {
  const stranger = ofConsultant('105')[0]!
  const colleagues = ofConsultant('102').find(customer => !todosOf(customer).length)!
  const page = await openSignedIn(`${DETAIL}?id=${stranger.id}`)
  await page.getByText('暂无权限').waitFor()
  await goTo(page, `${DETAIL}?id=${colleagues.id}`)
  await button(page, '知道了').click()
  await waitForTopPage(page, DETAIL)
  await button(page, '全部评论').click()
  await page.getByText('确认向周启航申请编辑权限？').waitFor()
  await button(page, '确认').click()
  await page.getByText('已发送申请，请等待审核结果').waitFor()
  expect(await page.getByText(/^全部评论 /).count()).toBe(0)
})
