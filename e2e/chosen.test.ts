// The app sends what the user has chosen, also when that is neither the first nor the usual choice.
import type { Page, Request } from 'playwright-core'
import { expect, it } from 'vitest'
import { changesIn } from '../server/assessment/meetingRecords'
import { meetings } from '../server/assessment/meetings'
import { customers } from '../server/customers/customers'
import { todosOf } from '../server/customers/customerTodos'
import { visitsBy } from '../server/customers/customerVisits'
import { pointsOfVisit } from '../server/customers/focusPoints'
import { visits } from '../server/visits/visits'
import { button, openApp, openSignedIn, useApp } from './app'

useApp()
const row = (page: Page, label: string) => page.getByRole('button', { name: new RegExp(`^${label}`) }).first()
const [manager, interpreter, clerk] = ['13600002104', '13600002109', '13600002114']
const calm = customers.filter(customer => customer.estateId === '501' && customer.valid && !todosOf(customer).length)
const customerOf = (consultantId: string) => calm.find(customer => customer.consultantId === consultantId)!
const pointsOf = (customer: typeof calm[0]) => visitsBy(customer).flatMap(visit => pointsOfVisit(visit, 'focus'))
const heard = calm.find(customer => customer.consultantId === '101' && customer.dizevId && pointsOf(customer).length > 1)!
const visit = visits.find(({ estateId, userId, special, assistantIds }) =>
  estateId === '501' && userId === '101' && !special && !assistantIds.length)!
const meeting = meetings.find(meeting => !meeting.ignored && changesIn(meeting).length > 1)!

async function openCustomer({ id }: { id: string }): Promise<Page> {
  const page = await openSignedIn(`/plapp-customer/detail/index?id=${id}`)
  await button(page, '知道了').click()
  return page
}

/** Turns the wheels of a picker to these texts, beginning with the wheel `first`. */
async function turn(page: Page, first: number, ...texts: string[]): Promise<void> {
  for (const [at, text] of texts.entries())
    await page.locator('.van-picker-column').nth(first + at).getByText(text, { exact: true }).click()
  await button(page, '确定').click()
}

/** The front desk enters a reception that began at two o'clock. */
async function beginEarlier(page: Page, consultant: string): Promise<void> {
  await page.getByRole('article', { name: consultant }).getByRole('button', { name: '开始接待' }).click()
  await row(page, '开始接待时间').click()
  await turn(page, 3, '14')
  await button(page, '开始接待').click()
}

interface Choice {
  open: () => Promise<Page>
  choose: (page: Page) => Promise<unknown>
  path: string
  sent: object
}
const choices: Record<string, Choice> = {
  'a dislike with its reason': {
    open: () => openApp('gallery.html#/HitSheet'),
    choose: async (page) => {
      await button(page, 'fragments').click()
      await button(page, '踩').click()
      await page.getByPlaceholder('请描述本次遇到的问题').fill('不是这句')
      await button(page, '提交反馈').click()
    },
    path: '**/audio/nlp-mark*',
    sent: { feedback: -1, illustrate: '不是这句' },
  },
  'a recording passage to two colleagues': {
    open: () => openApp('gallery.html#/ShareFlow'),
    choose: async (page) => {
      await button(page, 'begin').click()
      await page.getByRole('textbox', { name: '分享理由' }).fill('学区')
      await button(page, '确定').click()
      await button(page, '分享给好友').click()
      await page.getByText('罗小曼').click()
      await page.getByText('顾文博').click()
      await button(page, '确认').click()
    },
    path: '**/share/case/user*',
    sent: { toUserIds: ['106', '109'] },
  },
  'a request for permission to edit a colleague\'s customer': {
    open: () => openCustomer(customerOf('102')),
    choose: async (page) => {
      await button(page, '全部评论').click()
      await button(page, '确认').click()
    },
    path: '**/approval-initiate*',
    sent: { authority: 'EDIT' },
  },
  'different permissions for two colleagues who share a customer': {
    open: async () => {
      const page = await openCustomer(customerOf('101'))
      for (const name of ['更多操作', '分享客户', '邀请协作者'])
        await button(page, name).click()
      await page.getByRole('checkbox').first().waitFor()
      return page
    },
    choose: async (page) => {
      for (const name of ['许静宜', '罗小曼'])
        await page.getByRole('checkbox', { name }).click()
      await button(page, '下一步').click()
      await page.getByRole('button', { name: '可查看' }).locator('visible=true').last().click()
      for (const name of ['可编辑', '提交'])
        await button(page, name).click()
    },
    path: '**/customer-collaborate/members*',
    sent: { members: [{ userId: '103', authority: 'VIEW' }, { userId: '106', authority: 'EDIT' }] },
  },
  'the chosen validity of a share link': {
    open: async () => {
      const page = await openSignedIn(`/plapp-customer/collaborator/share-setting?tavoId=${customerOf('101').id}`)
      // The page shows the change before the request is sent.
      const opened = page.waitForResponse(reply => reply.request().method() === 'POST' && reply.url().includes('/customer-collaborate/config'))
      await page.getByRole('switch').click()
      await opened
      return page
    },
    choose: page => page.getByRole('radio', { name: '14天' }).click(),
    path: '**/customer-collaborate/config*',
    sent: { linkSwitch: 1, linkVisibility: 0, linkExpire: 14 },
  },
  'the chosen push time of a report': {
    open: () => openSignedIn('/pages/messageChat/index?type=C2C&chatId=bot-report', interpreter),
    choose: async (page) => {
      await button(page, '去解读').click()
      await button(page, '报告解读').click()
      await page.getByRole('textbox').fill('周末到访集中')
      await button(page, '提交').click()
      await button(page, '完成并推送').click()
      await button(page, '定时推送').click()
      await turn(page, 0, '明天', '17')
    },
    path: '**/report/week/push*',
    sent: { pushDay: 2, pushTime: expect.stringMatching(/^17:/), hasImmediatelyPush: false },
  },
  'the chosen reminder time of a memo': {
    open: () => openCustomer(customerOf('101')),
    choose: async (page) => {
      await button(page, '备忘提醒').click()
      await button(page, '暂无设置提醒').click()
      await page.locator('.van-picker-column').first().hover()
      await page.mouse.wheel(0, 100)
      await turn(page, 1, '03月', '02日', '01', '30')
    },
    path: '**/customer/memo*',
    sent: { reminderTime: '2028-03-02 01:30:00' },
  },
  'the deletion of the chosen focus point': {
    open: () => openCustomer(heard),
    choose: async (page) => {
      await page.getByRole('button', { name: '删除', exact: true }).nth(1).click()
      await button(page, '删除并提交反馈').click()
    },
    path: '**/focus/delete-focus*',
    sent: { id: pointsOf(heard)[1]!.id },
  },
  'the typed range and the chosen days of a filter': {
    open: () => openSignedIn('/plapp-aicard/aiCard/cardList'),
    choose: async (page) => {
      await page.getByLabel('全部筛选').last().click()
      const score = page.locator('section', { has: page.getByRole('heading', { name: '服务分', exact: true }) }).last()
      await score.getByLabel('最低').fill('80')
      await score.getByLabel('最高').fill('95')
      await button(page, '自定义').click()
      await button(page, '开始日期').click()
      await turn(page, 0, '2026年', '12月', '05日')
      await button(page, '结束日期').click()
      await turn(page, 0, '2026年', '12月', '20日')
      await button(page, '确定').click()
    },
    path: '**/visit/page*',
    sent: { serviceScoreMin: 80, serviceScoreMax: 95, startTime: '2026-12-05 00:00:00', endTime: '2026-12-20 23:59:59' },
  },
  'the chosen conditions of a customer group': {
    open: () => openSignedIn('/plapp-customer/edit/index'),
    choose: async (page) => {
      await button(page, '意向户型').click()
      await page.getByRole('dialog', { name: '批量选择' }).click()
      for (const name of ['三房', '复式'])
        await page.getByRole('checkbox', { name }).click()
      await button(page, '确认').click()
      await page.getByPlaceholder('请输入分组名称').fill('三房复式')
      await button(page, '保存').click()
    },
    path: '**/customer-group/save*',
    sent: { rule: { conditions: [{ filedCode: 'tag_rooms', values: ['三房', '复式'] }] } },
  },
  'the two assistants chosen for a visit': {
    open: () => openSignedIn(`/plapp-aicard/visitorDetail/customer?id=${visit.id}`),
    choose: async (page) => {
      await row(page, '接待销售').click()
      await button(page, '编辑').click()
      for (const name of ['周启航', '沈立', '确定'])
        await button(page, name).click()
    },
    path: '**/visit/minor-sales*',
    sent: { minorUserIds: ['102', '105'] },
  },
  'the recordings and analysis models chosen for a visit': {
    open: () => openSignedIn(`/plapp-aicard/visitorDetail/customer?id=${visit.id}`),
    choose: async (page) => {
      await button(page, '添加').click()
      for (const name of ['电梯口交谈', '周末开放日'])
        await page.getByRole('checkbox', { name }).click()
      await button(page, '保存').click()
      await button(page, '编辑模型').click()
      await row(page, '销讲模型').click()
      await page.getByText('案场标准接待V3', { exact: true }).click()
      await button(page, '确定').click()
      await button(page, '确定绑定并开始分析').click()
    },
    path: '**/visit/bind-audios*',
    sent: { audioIds: ['2005', '2004'], modelIds: expect.not.arrayContaining(['801']) },
  },
  'the chosen reason why a visit is invalid': {
    open: () => openSignedIn(`/plapp-aicard/visitorDetail/customer?id=${visit.id}`),
    choose: async (page) => {
      await row(page, '来访状态').click()
      for (const name of ['无效', '不听讲解', '提交反馈'])
        await button(page, name).click()
    },
    path: '**/visit/special*',
    sent: { visitType: '0', visitLabel: 'no_listen_explain', specialReason: '不听讲解' },
  },
  'the chosen reason why a valid visit is special': {
    open: () => openSignedIn(`/plapp-aicard/visitorDetail/customer?id=${visit.id}`),
    choose: async (page) => {
      await row(page, '来访状态').click()
      for (const name of ['参加活动', '提交反馈'])
        await button(page, name).click()
    },
    path: '**/visit/special*',
    sent: { visitType: '1', specialReason: '参加活动' },
  },
  'the chosen start time of a reception': {
    open: () => openSignedIn('/plapp-aicard/control/index', clerk),
    choose: page => beginEarlier(page, '韩立新'),
    path: '**/visit/manager/start*',
    sent: { saleId: '107', startVisitTime: expect.stringContaining(' 14:') },
  },
  'the chosen start time of a reception with its visit order': {
    open: () => openSignedIn('/plapp-aicard/control/index', clerk),
    choose: async (page) => {
      await beginEarlier(page, '罗小曼')
      await button(page, '前往创建').click()
      await page.getByRole('button', { name: /^手机号/ }).last().click()
      await page.getByRole('textbox', { name: '手机号' }).fill('1391234')
      await button(page, '确定').click()
      await button(page, '下一步').click()
    },
    path: '**/visit/add-next*',
    sent: { visitTime: expect.stringContaining(' 14:') },
  },
  'the customer field that is corrected after a meeting': {
    open: () => openSignedIn(`/plapp-beta/guest-reception-sop/record?id=${meeting.id}&tavoId=${meeting.customerId}`, manager),
    choose: page => button(page, `更正${changesIn(meeting)[1]!.fieldName}`).click(),
    path: '**/sop-a-correction*',
    sent: { fields: [{ fieldId: changesIn(meeting)[1]!.fieldId, fieldValue: changesIn(meeting)[1]!.newFieldValue }] },
  },
}

it.each(Object.entries(choices))('sends %s', async (_, { open, choose, path, sent }) => {
  const page = await open()
  // The app first reads the stored settings from the same address; only the request that changes them counts.
  const isSent = (request: Request) => request.method() !== 'GET' && request.url().includes(path.replaceAll('*', ''))
  const [request] = await Promise.all([page.waitForRequest(isSent), choose(page)])
  expect(request.postDataJSON()).toMatchObject(sent)
})
