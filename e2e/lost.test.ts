// The server has carried out a request, but its answer is lost. The app finds that out, and does nothing twice.
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { assessmentsIn } from '../server/assessment/assessments'
import { meetingsOn, visitToDiscuss } from '../server/assessment/meetings'
import { customers } from '../server/customers/customers'
import { todosOf } from '../server/customers/customerTodos'
import { approvals } from '../server/visits/approvals'
import { button, confirmSheet, expectErrors, fillOrder, openSignedIn, useApp } from './app'

useApp()
const manager = '13600002104'
const calm = customers
  .filter(({ consultantId, estateId }) => consultantId === '101' && estateId === '501')
  .find(customer => customer.valid && customer.dizevId && customer.zeVovozId && !todosOf(customer).length)!
const { customer: discussed } = assessmentsIn('501').find(({ customer }) => !meetingsOn(customer).length && visitToDiscuss(customer))!
const seen = (text: string) => (page: Page) => page.getByText(text).first().waitFor()

type Step = (page: Page) => Promise<unknown>
interface Write { address: string, by?: string, path: string | RegExp, before: Step, send: Step, done: Step }

/** When the answer to this request is lost, the user taps the button again. */
const order: Write = {
  address: '/plapp-aicard/visitorOrder/next',
  path: /\/app\/visit(?:\?|$)/,
  before: page => fillOrder(page, '高先生'),
  send: page => button(page, '创建').click(),
  done: seen('来访基本信息'),
}

/** When the answer to one of these is lost, the app reads the data again and shows that the request was carried out. */
const readAgain: Record<string, Write> = {
  'script comment': {
    address: '/plapp-aicard/marketing/details?id=6001',
    path: '**/add-comment*',
    before: async (page) => {
      await page.getByText('今年刚划进学区').click()
      await page.getByLabel('评论', { exact: true }).fill('先给客户看划片文件')
    },
    send: page => page.keyboard.press('Enter'),
    done: seen('先给客户看划片文件'),
  },
  'customer comment': {
    address: `/plapp-customer/detail/index?id=${calm.id}`,
    path: '**/comment/add*',
    before: async (page) => {
      await button(page, '知道了').click()
      await button(page, '全部评论').click()
      await page.getByLabel('评论', { exact: true }).fill('周末带家人再来')
    },
    send: page => button(page, '发送').click(),
    done: seen('周末带家人再来'),
  },
  'approval': {
    address: `/plapp-aicard/visit-approval/index?approvalId=${approvals[0]!.id}`,
    by: manager,
    path: '**/approval/ok*',
    before: seen('特殊来访审批申请'),
    send: page => button(page, '确认并更新').click(),
    done: seen('审批已通过'),
  },
  'new consultant of a visit': {
    address: `/plapp-aicard/visitorDetail/customer?id=${visitToDiscuss(calm)!.id}`,
    by: manager,
    path: '**/updateMajorSale*',
    before: async (page) => {
      await page.getByRole('button', { name: /^接待销售/ }).click()
      await button(page, '编辑').first().waitFor()
      await page.getByRole('button', { name: '编辑' }).first().click()
      await button(page, '韩立新').click()
      await button(page, '确定').click()
    },
    send: page => button(page, '确认').click(),
    done: async (page) => {
      await page.getByRole('button', { name: /^接待销售/ }).click()
      await page.getByRole('dialog', { name: '接待销售' }).getByText('韩立新').waitFor()
    },
  },
  'share link': {
    address: `/plapp-customer/collaborator/share-setting?tavoId=${calm.id}`,
    path: /customer-collaborate\/config(?:\?|$)/,
    before: page => page.getByRole('switch').waitFor(),
    send: page => page.getByRole('switch').click(),
    done: seen('复制分享链接'),
  },
}

/** Loses the server's first answer. The returned function gives the number of requests so far. */
async function loseAnswer(page: Page, path: string | RegExp): Promise<() => number> {
  let times = 0
  expectErrors('net::ERR_FAILED')
  await page.route(path, async (route) => {
    if (route.request().method() === 'GET' && !route.request().url().includes('/approval/'))
      return route.continue()
    if (times++)
      return route.continue()
    await route.fetch()
    await route.abort()
  })
  return () => times
}

async function lose({ address, by, path, before, send }: Write) {
  const page = await openSignedIn(address, by)
  await before(page)
  const timesSent = await loseAnswer(page, path)
  await send(page)
  await page.getByText('网络开小差～').waitFor()
  return { page, timesSent }
}

it('does not create a second visit order when the first answer is lost', async () => {
  const { page, timesSent } = await lose(order)
  await order.send(page)
  await order.done(page)
  expect(timesSent()).toBe(1)
})

it('opens the created visit order on retry, even if the user has changed the customer\'s name', async () => {
  const before = async (page: Page) => {
    await fillOrder(page, '高先生', '13911113333')
    await button(page, /^主销/).click()
    await button(page, '许静宜').click()
    await confirmSheet(page)
  }
  const { page } = await lose({ ...order, by: manager, before })
  await page.getByLabel('客户名').fill('王女士')
  await order.send(page)
  await order.done(page)
})

it('lets the user choose another consultant from the loaded list while offline', async () => {
  const page = await openSignedIn(order.address, manager)
  await fillOrder(page, '高先生', '13911114444')
  await button(page, /^主销/).click()
  await button(page, '许静宜').click()
  await confirmSheet(page)
  await page.context().setOffline(true)
  await button(page, /^主销/).click()
  await page.getByText('网络开小差～').waitFor()
  await button(page, '罗小曼').click()
  await confirmSheet(page)
  await button(page, /^主销.*罗小曼/).waitFor()
})

it('keeps a visit on the screen when its data cannot be reloaded', async () => {
  const { address, by, before, send } = readAgain['new consultant of a visit']!
  const page = await openSignedIn(address, by)
  await before(page)
  await button(page, '确认').waitFor()
  await page.context().setOffline(true)
  const readAnew = page.waitForEvent('requestfailed', request => /\/app\/visit\/\d/.test(request.url()))
  await send(page)
  await readAnew
  await page.getByRole('button', { name: /^接待销售/ }).click()
})

it.each(Object.entries(readAgain))('shows the %s even if the server\'s answer was lost', async (_, write) => {
  const { page } = await lose(write)
  await write.done(page)
})

it('continues the same meeting when the server\'s first answer was lost', async () => {
  const query = `id=${discussed.id}&customerId=${discussed.dizevId}&visitId=${visitToDiscuss(discussed)!.id}`
  const page = await openSignedIn(`/plapp-beta/guest-reception-sop/index?${query}&stage=1&type=4`, manager)
  const ids: string[] = []
  page.on('request', request => request.url().includes('/sop/v2/submit') && ids.push(request.postDataJSON().id ?? ''))
  await page.getByText('00:01').waitFor()
  await loseAnswer(page, '**/sop/v2/submit*')
  await button(page, '继续').click()
  await page.getByText('网络开小差～').waitFor()
  await page.route('**/last-dizev-sop*', route => route.abort(), { times: 1 })
  await Promise.all([page.waitForEvent('requestfailed'), button(page, '继续').click()])
  await page.getByRole('progressbar').waitFor({ state: 'hidden' })
  await button(page, '继续').click()
  await page.getByRole('heading', { name: '客户画像' }).waitFor()
  expect(ids).toEqual(['', expect.stringMatching(/./)])
})
