// Two people, or one person with two phones, change different parts of the same thing. Both changes must be kept.
import type { Page, Response } from 'playwright-core'
import { expect, it } from 'vitest'
import { customers } from '../server/customers/customers'
import { visits } from '../server/visits/visits'
import { button, openSignedIn, useApp } from './app'
import { demo } from './browser'
import { drag } from './touch'

useApp()

const consultant = demo.phone
const manager = '13600002104'
const isOwn = ({ userId, estateId }: { userId: string, estateId: string }) => userId === '101' && estateId === '501'
const visit = visits.find(visit => isOwn(visit) && !visit.special && !visit.assistantIds.length)!
const customer = customers.find(({ consultantId, estateId }) => consultantId === '101' && estateId === '501')!

function tap(...names: (string | RegExp)[]) {
  return async (page: Page) => {
    for (const name of names)
      await button(page, name).click()
  }
}
const rows = (page: Page, title: string) => page.locator('section').filter({ has: page.getByRole('heading', { name: title, exact: true }) }).last().getByRole('listitem')

type Step = (page: Page) => Promise<unknown>
interface Meeting {
  address: string
  who: string
  other: string
  /** Prepares what both phones need. */
  given?: Step
  /** Opens what is changed, if the address alone does not show it. */
  open?: Step
  change: Step
  otherChange: Step
  /** The request that saves the change. */
  path: RegExp
  /** Checks that both changes are there, after the address is opened again. */
  stands: Step
}

const recording = (page: Page) => page.getByRole('article').filter({ hasText: '10:30:00' }).first()
async function openVisits(page: Page) {
  await recording(page).getByRole('button', { name: '换绑' }).click()
  await page.getByRole('checkbox').nth(3).waitFor()
}
function rebind(places: number[], ...names: string[]) {
  return async (page: Page) => {
    for (const place of places)
      await page.getByRole('checkbox').nth(place).click()
    await tap('确定关联', ...names)(page)
  }
}
const book = '/plapp-customer/customer/index'
const openArrangement = tap('客户分组', '编辑分组')
const openCards = tap('客户分组', '编辑客户卡片')
async function openWords(page: Page) {
  await tap('话术点', /^教育配套/)(page)
  await page.getByRole('link', { name: '教育配套' }).click()
  await button(page, '删除实验小学').waitFor()
}

const meetings: Record<string, Meeting> = {
  'the assistants of a visit': {
    address: `/plapp-aicard/visitorDetail/customer?id=${visit.id}`,
    who: consultant,
    other: manager,
    open: async (page) => {
      await tap(/^接待销售/)(page)
      await page.getByRole('button', { name: '编辑' }).last().click()
    },
    change: tap('许静宜', '确定'),
    otherChange: tap('周启航', '确定'),
    path: /minor-sales/,
    stands: async (page) => {
      await tap(/^接待销售/)(page)
      await page.getByText('许静宜').last().waitFor()
      await page.getByText('周启航').last().waitFor()
    },
  },
  'the visits of a recording': {
    address: '/plapp-aicard/resouce/index',
    who: consultant,
    other: consultant,
    given: async (page) => {
      await recording(page).getByText('去绑定').click()
      await rebind([0, 1], '确定')(page)
      await page.getByText('操作成功').waitFor()
    },
    open: openVisits,
    change: rebind([1, 2], '确认', '确定绑定并开始分析'),
    otherChange: rebind([3], '确认', '确定绑定并开始分析'),
    path: /bind-visit/,
    stands: async (page) => {
      await openVisits(page)
      const ticked = await page.getByRole('checkbox').evaluateAll(boxes => boxes.map(box => box.ariaChecked))
      expect(ticked.slice(0, 4)).toEqual(['true', 'false', 'true', 'true'])
    },
  },
  'the words of a talk point': {
    address: '/plapp-aicard/resouce/detail?id=21030',
    who: manager,
    other: '13600002108',
    open: openWords,
    change: tap('删除学区', '确定'),
    otherChange: tap('删除云栖中学', '确定'),
    path: /rule-map/,
    stands: async (page) => {
      await openWords(page)
      expect(await page.getByRole('button', { name: /^删除(学区|云栖中学)/ }).count()).toBe(0)
    },
  },
  'the share link of a customer': {
    address: `/plapp-customer/collaborator/share-setting?tavoId=${customer.id}`,
    who: consultant,
    other: consultant,
    given: page => page.getByRole('switch').click(),
    open: page => page.getByText('复制分享链接').waitFor(),
    change: async (page) => {
      await page.getByRole('switch').click()
      await tap('确认')(page)
    },
    otherChange: page => page.getByRole('radio', { name: '14天' }).click(),
    path: /customer-collaborate\/config/,
    stands: page => page.getByRole('switch', { checked: false }).waitFor(),
  },
  'the groups of the customer book': {
    address: book,
    who: manager,
    other: manager,
    open: openArrangement,
    change: tap('移除高意向待签约'),
    otherChange: tap('展示改善四房'),
    path: /customer-group\/config/,
    stands: async (page) => {
      await openArrangement(page)
      await rows(page, '展示').getByText('改善四房').waitFor()
      await rows(page, '展示').getByText('高意向待签约').waitFor()
    },
  },
  'the shortcuts of the customer book': {
    address: book,
    who: consultant,
    other: consultant,
    open: openArrangement,
    change: tap('取消置顶关注学区'),
    otherChange: page => drag(rows(page, '置顶入口').locator('.handle').last(), rows(page, '置顶入口').locator('.handle').first()),
    path: /page-config/,
    stands: async (page) => {
      await openArrangement(page)
      await rows(page, '置顶入口').first().waitFor()
      expect(await rows(page, '置顶入口').count()).toBe(1)
    },
  },
  'the fields on the customer cards': {
    address: book,
    who: consultant,
    other: consultant,
    open: openCards,
    // The user goes back from the card editor and opens it again. The hidden field must stay hidden.
    change: tap('隐藏服务分', '编辑客户卡片', '编辑客户卡片', '保存'),
    otherChange: tap('隐藏提醒', '保存'),
    path: /list-page\/config/,
    stands: async (page) => {
      await openCards(page)
      await button(page, '展示提醒').waitFor()
      await button(page, '展示服务分').waitFor()
    },
  },
}

it.each(Object.entries(meetings))('keeps the changes from both phones: %s', async (_, { address, who, other, given, open, change, otherChange, path, stands }) => {
  const page = await openSignedIn(address, who)
  await given?.(page)
  await open?.(page)
  const otherPage = await openSignedIn(address, other)
  await open?.(otherPage)
  const isSaved = (reply: Response) => reply.request().method() !== 'GET' && path.test(reply.url())
  for (const [each, save] of [[page, change], [otherPage, otherChange]] as const)
    await Promise.all([each.waitForResponse(isSaved), save(each)])
  await page.reload()
  await stands(page)
})
