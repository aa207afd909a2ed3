import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { people, personOf } from '../server/account/people'
import { assessmentsIn, batchIdOf, batchOf } from '../server/assessment/assessments'
import { expectErrors, goTo, holdRequests, openApp, openSignedIn, useApp, waitForTopPage } from './app'
import { signIn } from './signIn'
import { drag } from './touch'

useApp()

const { id, customer } = assessmentsIn('501').find(({ visit, customer, status }) => status === 0 && visit.recordingIds.length && !customer.profile.downPayment)!
const consultant = personOf(customer.consultantId)!
const book = '/plapp-customer/customer/index'
const TABLE = `/plapp-beta/collect-cus-info/index?eventRecordId=${id}`

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const card = (page: Page) => page.locator('article:not([inert])')
const row = (page: Page, title: string) => page.locator('section').getByRole('button', { name: title })
const waiting = (id: string) => batchOf(batchIdOf(id), '501').filter(({ status }) => status === 0)

it('lets the user select text with the mouse without moving to another question', async () => {
  const page = await openApp('', { hasTouch: false, isMobile: false })
  await signIn(page, consultant.phone)
  await waitForTopPage(page, book)
  await goTo(page, TABLE)
  await row(page, '客户原话').click()
  const field = card(page).getByRole('textbox')
  await field.fill('孩子明年上小学，首付能不能再低')
  await field.click()
  const { x, y } = (await field.boundingBox())!
  await page.mouse.move(x + 240, y + 20)
  await page.mouse.down()
  await page.mouse.move(x + 14, y + 20, { steps: 5 })
  await page.mouse.up()
  expect(await page.evaluate(() => getSelection()!.toString())).toBe(await field.inputValue())
})

it('keeps the answers in a table after a refused submission, a lost network and a reload', async () => {
  const page = await openSignedIn(book, consultant.phone)
  await goTo(page, TABLE)
  await waitForTopPage(page, TABLE.split('?')[0]!)

  await row(page, '购房目的').click()
  await card(page).getByRole('button', { name: '其他', exact: true }).click()
  await button(page, '提交').last().click()
  await page.getByText('其他选项内容不能为空').waitFor()
  await card(page).getByRole('textbox', { name: '其他' }).fill('换学区, 离家近')
  await drag(card(page).locator('li strong + *').first(), card(page).locator('li strong').first())
  await card(page).getByRole('heading', { name: '意向户型' }).waitFor()
  await page.getByText(/^2\/\d+$/).waitFor()

  await page.context().setOffline(true)
  await card(page).getByRole('button', { name: '复式' }).click()
  await button(page, '关闭').click()
  await row(page, '付款方式').click()
  await card(page).getByRole('button', { name: '组合贷款' }).click()
  await button(page, '关闭').click()
  await page.context().setOffline(false)
  await page.reload()
  await row(page, '意向户型').getByText('复式').waitFor()
  await row(page, '购房目的').getByText('其他-换学区, 离家近').waitFor()

  await button(page, '提交').click()
  await page.getByText('请填写首付比例').waitFor()
  await row(page, '*首付比例').click()
  await card(page).getByRole('button', { name: '0%', exact: true }).click()
  await button(page, '提交').last().click()
  await page.getByText('盘客收集表提交完成').waitFor()
  await button(page, '完成').click()

  await goTo(page, `/plapp-customer/detail/index?id=${customer.id}`)
  await page.getByText('换学区, 离家近').waitFor()
  await expect.poll(() => page.getByRole('button', { name: /^首付比例/ }).textContent()).toContain('0%')
})

it('does not list a submitted table as unfinished, even if its page was closed early', async () => {
  const { id, customer } = assessmentsIn('501').find(({ visit, customer, status }) => status === 0 && visit.recordingIds.length && customer.profile.downPayment)!
  const history = '/plapp-beta/customerTrimDetails/index'
  const page = await openSignedIn(`${history}?eventRecordId=${id}`, personOf(customer.consultantId)!.phone)
  const open = page.getByText('未完善')
  await open.first().waitFor()
  const before = await open.count()
  await open.first().click()
  await row(page, '购房目的').click()
  await button(page, '关闭').click()

  const answer = await holdRequests(page, '**/app/dizev/table?*')
  await button(page, '提交').first().click()
  await page.getByText('提交中...').waitFor()
  await page.goBack()
  await waitForTopPage(page, history)
  const [reply] = await Promise.all([page.waitForResponse('**/app/dizev/table?*'), answer()])
  expect(await reply.json()).toMatchObject({ code: '0' })
  await expect.poll(() => open.count()).toBe(before - 1)
})

it('shows why a table was refused, even after the user has left its page', async () => {
  const page = await openSignedIn(book, consultant.phone)
  await goTo(page, `/plapp-beta/dizev/index?messageId=${waiting(consultant.id).at(-1)!.id}`)
  await button(page, '特殊').click()
  const answer = await holdRequests(page, '**/app/dizev/table?*')
  await button(page, '提交').click()
  await page.goBack()
  await waitForTopPage(page, book)
  await answer()
  await page.getByText('请填写特殊来访原因').waitFor()
})

it('lets a consultant read a colleague\'s table, but not submit it', async () => {
  const { id } = assessmentsIn('501').find(({ customer, status }) => status === 0 && customer.consultantId === '101')!
  const page = await openSignedIn(TABLE.replace(/=.*/, `=${id}`), personOf('103')!.phone)
  expect(await button(page, '已提交/暂不可提交').isDisabled()).toBe(true)
})

it('lets a manager remind a consultant to complete a table', async () => {
  const { customer } = assessmentsIn('501').find(({ customer, status }) => status === 0 && customer.consultantId === '103')!
  const page = await openSignedIn('/plapp-beta/customerTrim/index', '13600002104')
  await page.locator('article', { hasText: customer.name }).getByText('推送提醒').first().click()
  await button(page, '推送').click()
  const theirs = await openSignedIn('/pages/messageChat/index?type=C2C&chatId=bot-reception', personOf('103')!.phone)
  await theirs.getByRole('article').filter({ hasText: '请完善盘客表' }).getByText(customer.name).waitFor()

  await goTo(page, `/plapp-beta/third/customerTrimDetails/index?customerId=${customer.id}`)
  await page.route('**/improveRemind*', route => route.fulfill({ json: { code: '1', msg: '今天已提醒过', data: null } }))
  await button(page, '提醒').click()
  await button(page, '推送').click()
  await page.getByText('今天已提醒过').waitFor()
  expect(await page.getByText('提醒成功').count()).toBe(0)
})

it('does not show one customer\'s AI hints in the next customer\'s table', async () => {
  const { id: userId, phone } = people.find(({ id }) => waiting(id).filter(({ visit }) => visit.recordingIds.length).length > 1)!
  const page = await openSignedIn(`/plapp-beta/collect-cus-info/index?type=1&messageId=${batchIdOf(userId)}`, phone)
  const heads = page.getByRole('button', { name: /^第\d组$/ })
  const choose = (id: string) => heads.nth(batchOf(batchIdOf(userId), '501').findIndex(event => event.id === id)).click()
  const [first, second] = waiting(userId).filter(({ visit }) => visit.recordingIds.length)
  const recalled = card(page).getByText('AI辅助回想')

  await choose(first!.id)
  await page.getByText(first!.customer.name).waitFor()
  await row(page, '购房目的').click()
  await recalled.waitFor()
  await button(page, '关闭').click()
  await page.route('**/ai-assisted-recall*', route => route.fulfill({ json: { code: '1', msg: '服务器繁忙', data: null } }))
  await choose(second!.id)
  await page.getByText(second!.customer.name).waitFor()
  await Promise.all([page.waitForResponse('**/ai-assisted-recall*'), row(page, '购房目的').click()])
  expect(await recalled.count()).toBe(0)
})

it('does not send one customer\'s answers with the next customer\'s table, even after a loading error', async () => {
  const { id: userId, phone } = people.find(({ id }) => waiting(id).length > 1)!
  const [first, second] = waiting(userId)
  const SHEETS = `/plapp-beta/dizev/index?type=1&messageId=${batchIdOf(userId)}`
  const page = await openSignedIn(undefined, phone)
  const home = new URL(page.url()).hash.slice(1)
  const payment = page.locator('section', { has: page.getByRole('heading', { name: '付款方式' }) }).last()
  const open = () => goTo(page, SHEETS)
  const submitted = async () => {
    const request = await page.waitForRequest(request => request.method() === 'POST' && request.url().includes('/app/dizev/table'))
    return request.postDataJSON()
  }

  await open()
  await payment.getByRole('button', { name: '修改' }).click()
  await button(page, '公积金贷款').click()
  await button(page, '确定').click()
  await page.goBack()
  await waitForTopPage(page, home)
  await open()
  await payment.getByText('公积金贷款').waitFor()

  await page.route(`**/app/dizev/table?*messageId=${second!.id}*`, route => route.fulfill({ json: { code: '1', msg: '服务器繁忙', data: null } }), { times: 1 })
  const [one] = await Promise.all([submitted(), button(page, '提交').click()])
  expect(one.messageId).toBe(first!.id)
  await button(page, '去完善').click()
  await button(page, '点击重试').waitFor()
  expect(await button(page, '提交').count()).toBe(0)

  await button(page, '点击重试').click()
  await button(page, '特殊').click()
  await button(page, '活动客').click()
  const [other] = await Promise.all([submitted(), button(page, '提交').click()])
  expect(other.messageId).toBe(second!.id)
  expect(JSON.stringify(other)).not.toContain('公积金贷款')
  await page.getByText(/提交成功|全部客户数据核对完成/).waitFor()
})

it('shows a table as submitted if the server saved it but its answer was lost', async () => {
  const { id, phone } = people.filter(({ id }) => waiting(id).length > 1)[1]!
  const page = await openSignedIn(`/plapp-beta/dizev/index?type=1&messageId=${batchIdOf(id)}`, phone)
  await page.getByText(`${waiting(id).length} 组客户数据待核对`).waitFor()
  expectErrors('net::ERR_FAILED')
  await page.route('**/ai-voice/app/dizev/table?*', async (route) => {
    if (route.request().method() !== 'POST')
      return route.continue()
    await route.fetch()
    await route.abort()
  })
  await button(page, '提交').click()
  await button(page, '已提交/暂不可提交').waitFor()
  await page.getByText(`${waiting(id).length - 1} 组客户数据待核对`).waitFor()
  expect(await page.getByText('提交成功').count()).toBe(0)
})
