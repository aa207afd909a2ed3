import type { Page, Route } from 'playwright-core'
import { expect, it, vi } from 'vitest'
import { DAY } from '@/utils/date'
import { sleep } from '@/utils/pace'
import { customerOf } from '../server/customers/customers'
import { hits } from '../server/models/models'
import { approvals } from '../server/visits/approvals'
import { visits } from '../server/visits/visits'
import { button, confirmSheet, goTo, holdRequests, openSignedIn, useApp, waitForTopPage } from './app'

useApp()

const manager = '13600002104'
const detail = '/plapp-aicard/visitorDetail/customer'

/** Visits that another consultant received alone; in one of them a risk came up that nobody has judged yet. */
const others = visits
  .filter(({ estateId, userId, special, assistantIds }) => estateId === '501' && userId === '102' && !special && !assistantIds.length)
  .filter(({ id }) => !approvals.some(({ visitId }) => visitId === id))
const visitOf = ({ audioId }: { audioId: string }) => others.find(({ recordingIds }) => recordingIds.includes(audioId))
const risk = hits.find(hit => hit.speechId === '905' && hit.checkStatus === -1 && visitOf(hit))!
const judged = visitOf(risk)!
const normal = visits.filter(({ estateId, userId, special }) => estateId === '501' && userId === '101' && !special)
const recorded = normal.filter(({ recordingIds }) => recordingIds.length)
const riskCard = `${detail}?id=${judged.id}&hasImChat=im&action=openRiskCard&speechId=905&hitId=${risk.hitId}`
/** A recorded visit of the demo consultant, who had recorded another one less than a day before. */
const ownVisit = recorded.find(({ startTime }) => recorded.some(other => other.startTime < startTime && other.startTime > startTime - DAY))!
const unrecorded = visits.filter(({ special, recordingIds }) => !special && !recordingIds.length)
/** The only visit of its customer without a recording. */
const missed = normal.find(visit => unrecorded.includes(visit)
  && !unrecorded.some(other => other !== visit && other.customerId === visit.customerId))!

const row = (page: Page, label: string) => page.getByRole('button', { name: new RegExp(`^${label}`) }).first()

it('changes the status and the consultants of a visit once the server accepts', async () => {
  const page = await openSignedIn(`${detail}?id=${judged.id}`, manager)
  await row(page, '来访状态').click()
  await button(page, '老客户').click()
  await button(page, '提交反馈').click()
  await row(page, '来访状态').getByText('特殊').waitFor()
  await row(page, '来访状态').click()
  await page.getByText('来访备注：老客户').waitFor()
  await page.route('**/visit/special*', route => route.fulfill({ json: { code: '1', msg: '暂不能修改', data: null } }), { times: 1 })
  await button(page, '恢复为正常来访').click()
  await page.getByText('暂不能修改').waitFor()
  await row(page, '来访状态').getByText('特殊').click()
  await button(page, '恢复为正常来访').click()
  await row(page, '来访状态').getByText('正常').waitFor()

  await row(page, '接待销售').click()
  await button(page, '编辑').first().waitFor()
  await page.getByRole('button', { name: '编辑' }).first().click()
  await button(page, '许静宜').click()
  await button(page, '确定').click()
  await button(page, '确认').click()
  await row(page, '接待销售').click()
  await page.getByRole('button', { name: '编辑' }).last().click()
  expect(await button(page, '许静宜').count()).toBe(0)
  await button(page, '周启航').click()
  await button(page, '确定').click()
  await row(page, '接待销售').getByText('辅销').waitFor()

  // A second tap on the chosen status clears it.
  for (const [choice, state] of [['签约', '签约'], ['签约', '请添加成交状态'], ['认购', '认购']] as const) {
    await row(page, '成交状态').click()
    await button(page, choice).click()
    await button(page, '提交').click()
    await row(page, '成交状态').getByText(state).waitFor()
  }
  // The last choice counts, even if the choice before it reaches the server late.
  const arrival = sleep(3000).then(await holdRequests(page, '**/deal-setting*', 1))
  for (const choice of ['签约', '认筹']) {
    await row(page, '成交状态').click()
    await button(page, choice).click()
    await button(page, '提交').click()
  }
  await arrival
  await row(page, '成交状态').getByText('认筹').waitFor()

  await page.reload()
  await row(page, '成交状态').getByText('认筹').waitFor()
  await row(page, '接待销售').click()
  await page.getByText('许静宜').waitFor()
})

it('plays a risk that a model found, saves the verdict, and counts the covered talk points', async () => {
  const page = await openSignedIn(riskCard, manager)
  await page.getByText('#夸大承诺').waitFor()
  await button(page, '播放').click()
  await button(page, '暂停').waitFor()
  await button(page, '有效风控').click()
  await page.getByText('操作成功').waitFor()
  await button(page, '关闭').click()

  await button(page, '案场标准接待V3').click()
  await page.getByText('样板间讲解V1').last().click()
  await button(page, '确定').click()
  await row(page, '收纳与精装').click()
  const isTold = (id: string) => hits.some(({ audioId, speechId }) => judged.recordingIds.includes(audioId) && speechId === id)
  await page.getByText(`${['953', '954'].filter(isTold).length}/2`).waitFor()
  await page.getByRole('tab', { name: '未执行' }).click()
  expect(await page.getByText('厨房收纳').count()).toBe(isTold('953') ? 0 : 1)
  await page.getByRole('tab', { name: isTold('954') ? '已执行' : '未执行' }).click()
  await button(page, /^精装标准/).click()
  await page.getByText('品牌', { exact: true }).waitFor()
})

it('analyses a visit again with the models that are chosen', async () => {
  const page = await openSignedIn(`${detail}?id=${recorded.at(-1)!.id}`)
  const open = () => row(page, '分析模型').click()
  const models = page.getByRole('dialog', { name: '分析模型' }).getByRole('listitem')
  await open()
  await models.filter({ hasText: '样板间讲解V1' }).waitFor()
  const count = await models.count()
  await button(page, '重新分析').click()
  await button(page, '编辑模型').click()
  await row(page, '销讲模型').click()
  await button(page, '样板间讲解V1').click()
  await button(page, '案场标准接待V3').click()
  await button(page, '确定').click()
  await button(page, '确定绑定并开始分析').click()
  await page.getByText('提交成功').waitFor()
  await page.reload()
  await page.getByText('分析中').waitFor()
  await open()
  await models.first().waitFor()
  expect(await models.count()).toBe(count - 2)
})

it('adds a new risk keyword only after an administrator has approved it', async () => {
  const page = await openSignedIn(riskCard, manager)
  const admin = await openSignedIn('/pages/messageChat/index?type=C2C&chatId=bot-reception', '13600002109')
  const word = button(page, '删除稳赚')
  for (const [at, [answer, outcome]] of [['驳回', '已驳回'], ['确认并更新', '已确认并更新']].entries()) {
    await button(page, '修改').click()
    await button(page, '删除肯定会涨').waitFor()
    expect(await word.count()).toBe(0)
    await page.getByRole('button', { name: '新增' }).first().click()
    await page.getByPlaceholder('请输入提示词').fill('稳赚')
    await button(page, '确定').click()
    await word.waitFor()
    await button(page, '确定').click()
    await page.getByText('模型审批已发起').waitFor()
    await button(page, '确定').click()

    await admin.getByRole('article').filter({ hasText: '模版审批申请' }).getByRole('button').nth(at).click()
    await admin.getByText('新增提示词“稳赚”').waitFor()
    await button(admin, answer!).click()
    await admin.getByText(outcome!, { exact: true }).waitFor()
    await admin.goBack()
  }
  await button(page, '修改').click()
  await word.waitFor()
})

it('shows each analysis card as soon as it is ready, and keeps the choices made on it', async () => {
  const page = await openSignedIn()
  let slow: Route
  await page.route(url => url.searchParams.get('cardId') === '3', route => void (slow = route), { times: 1 })
  await goTo(page, `${detail}?id=${ownVisit.id}`)
  await button(page, '首访标准动线').click()
  await page.getByText('复访动线').click()
  await button(page, '确定').click()
  await button(page, '复访动线').waitFor()
  await slow!.continue()
  await row(page, '户型讲解').waitFor()

  await page.getByRole('button', { name: '更换头像', exact: true }).click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '更换头像', exact: true }).last().click()
  await (await chooser).setFiles('public/logo.svg')
  const again = page.waitForRequest(request => request.url().includes('cardId=7'))
  await button(page, '确定').click()
  expect(new URL((await again).url()).searchParams.get('sceneId')).not.toBe('')
})

it('lets the user bind and analyse a missing recording from the reminder on the home page', async () => {
  const page = await openSignedIn()
  const card = page.locator('article', { hasText: customerOf(missed.customerId)!.name }).first()
  await card.getByText('客户来访案场，需绑定录音').click()
  await page.getByText('1条正常来访单未绑定录音，点击进入详情绑定录音').waitFor()
  await page.getByText('未绑定', { exact: true }).click()
  await button(page, '添加录音').click()
  await page.getByRole('checkbox', { name: /^沈嘉禾 首访接待 有效 [\d.]+ 10:30/ }).click()
  await button(page, '保存').click()
  await button(page, '确定绑定并开始分析').click()
  await waitForTopPage(page, detail)
  await page.getByText('分析中').waitFor()
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60000 })
  await row(page, '户型讲解').waitFor()
  vi.useRealTimers()
  await page.getByText('沈嘉禾 首访接待').last().click()
  await page.getByText('您好，欢迎来到云栖江湾').waitFor()

  await button(page, '返回').click()
  await button(page, '返回').click()
  await page.getByText('0条正常来访单未绑定录音').waitFor()
  await button(page, '返回').click()
  await expect.poll(() => card.getByText('需绑定录音').count()).toBe(0)
})

it('shows the actual state when binding a recording fails halfway, and lets the user continue', async () => {
  const page = await openSignedIn(`${detail}?id=${ownVisit.id}`)
  await button(page, '添加').click()
  const boxes = page.getByRole('checkbox')
  const other = boxes.filter({ hasText: '+1' }).first()
  await boxes.first().click()
  await other.click()
  await button(page, '保存').click()
  await page.getByText('系统将自动判断为多个客户同时接待').waitFor()
  await button(page, '确认').click()
  await page.route('**/visit/bind-audios*', route => route.fulfill({ json: { code: '1', msg: '绑定失败', data: null } }), { times: 1 })
  await button(page, '确定绑定并开始分析').click()
  await page.getByText('绑定失败').waitFor()
  await expect.poll(() => page.getByText('已绑定').count()).toBe(0)
  expect(await other.getAttribute('aria-checked')).toBe('true')
  await button(page, '关闭').click()
  await button(page, '返回').click()
  await page.getByText('暂无录音数据').waitFor()
  expect(await page.getByText('风控预警').count()).toBe(0)

  await button(page, '添加录音').click()
  await other.click()
  await button(page, '保存').click()
  await button(page, '确认').click()
  await button(page, '编辑模型').click()
  await button(page, /^标签模型/).click()
  await button(page, '客户画像标签').click()
  await button(page, '确定').click()
  await button(page, '确定绑定并开始分析').click()
  await row(page, '同时接待客户').click()
  await page.getByText('系统自动判断为同时接待').waitFor()
})

it('marks a visit as special only after a manager approves, and hides visits of other consultants', async () => {
  const page = await openSignedIn(`${detail}?id=${ownVisit.id}`)
  await row(page, '来访状态').click()
  await button(page, '无效').click()
  await button(page, '借厕所').click()
  await button(page, '提交反馈').click()
  await page.getByText('特殊来访审批已发起').waitFor()
  await button(page, '确定').click()
  await row(page, '来访状态').getByText('正常').waitFor()

  const approver = await openSignedIn('/plapp-aicard/visit-approval/index?approvalId=9302', manager)
  await approver.getByText('原因：借厕所').waitFor()
  await button(approver, '确认并更新').click()
  await approver.getByText('审批已通过').waitFor()
  await page.reload()
  await row(page, '来访状态').getByText('特殊').waitFor()

  await goTo(approver, '/plapp-aicard/visit-approval/index?approvalId=9301')
  await approver.getByText('原因：竞品踩盘').waitFor()
  await button(approver, '驳回').click()
  await approver.getByText('审批已驳回').waitFor()
  await approver.reload()
  await approver.getByText('审批已驳回').waitFor()

  await goTo(page, `${detail}?id=${others.at(-1)!.id}`)
  await page.getByText('您不是该客户的顾问，无权查看客户数据').last().waitFor()
  expect(await page.getByText('来访基本信息').locator('visible=true').count()).toBe(0)
})

it('creates a visit order for a customer with only part of the phone number', async () => {
  const page = await openSignedIn('/plapp-aicard/visitorOrder/next')
  // No customer has this number. Some servers then send an answer without data.
  await page.route('**/visit/add-next*', route => route.fulfill({ json: { code: '0', data: null } }))
  await row(page, '号码方式').click()
  await page.getByText('前三后四').click()
  await confirmSheet(page)
  await row(page, '手机号').click()
  await page.getByRole('textbox', { name: '手机号' }).fill('2001234')
  await button(page, '确定').click()
  await page.getByText('手机号格式错误').waitFor()
  await page.getByRole('textbox', { name: '手机号' }).fill('1001234')
  await confirmSheet(page)
  await button(page, '下一步').click()
  await page.getByText('请选择到访时间').waitFor()
  await row(page, '到访时间').click()
  await confirmSheet(page)
  await button(page, '下一步').click()
  await button(page, '创建').click()
  await waitForTopPage(page, detail)
  await page.getByText('客户1234').waitFor()
})

it('creates a visit order for a chosen colleague, and another with the user as assistant', async () => {
  const { phone } = customerOf(ownVisit.customerId)!
  async function order(page: Page, ...answers: string[]) {
    await row(page, '手机号').click()
    await page.getByRole('textbox', { name: '手机号' }).fill(phone)
    await confirmSheet(page)
    await row(page, '到访阶段').click()
    await page.getByText('三访', { exact: true }).locator('visible=true').click()
    await confirmSheet(page)
    await row(page, '到访时间').click()
    await confirmSheet(page)
    for (const name of ['下一步', ...answers])
      await button(page, name).click()
    await waitForTopPage(page, '/plapp-aicard/visitorOrder/create')
  }
  async function sent(page: Page) {
    const request = page.waitForRequest(request => /\/app\/visit(?:\?|$)/.test(request.url()))
    await button(page, '创建').click()
    return (await request).postDataJSON()
  }

  const leader = await openSignedIn('/plapp-aicard/visitorOrder/next', manager)
  await order(leader, '确认并继续创建')
  await row(leader, '主销').click()
  await button(leader, '许静宜').click()
  await button(leader, '确定').click()
  await row(leader, '主销').getByText('许静宜').waitFor()
  await button(leader, '女').click()
  expect(await sent(leader)).toMatchObject({ userId: '103', minorUserIds: [], gender: 2, visitCount: 3 })

  // The list with the names of the consultants fails to load.
  const page = await openSignedIn('/plapp-aicard/visitorOrder/next')
  await page.route('**/organization/project/user/list*', route => route.fulfill({ json: { code: '500', msg: '服务繁忙', data: null } }), { times: 1 })
  await order(page, '我为辅销', '继续创建')
  await page.getByText('服务繁忙').waitFor()
  expect(await sent(page)).toMatchObject({ userId: '103', minorUserIds: ['101'] })
})

it('confirms the handover of a visit to a colleague, and keeps the visit readable', async () => {
  const page = await openSignedIn(`${detail}?id=${ownVisit.id}`)
  const edit = page.getByRole('button', { name: '编辑' })
  await row(page, '接待销售').click()
  await edit.first().click()
  for (const name of ['许静宜', '确定', '确认'])
    await button(page, name).click()
  await page.getByText('操作成功').waitFor()
  await row(page, '接待销售').click()
  await page.getByRole('dialog', { name: '接待销售' }).getByText('许静宜').waitFor()
  expect(await edit.count()).toBe(0)
})

it('creates a visit order for the known customer whom the user chooses after typing part of a phone number', async () => {
  const { id, name, phone } = customerOf(recorded.find(({ customerId }) => customerId !== ownVisit.customerId)!.customerId)!
  const page = await openSignedIn('/plapp-aicard/visitorOrder/next')
  await row(page, '号码方式').click()
  await page.getByText('前三后四').click()
  await confirmSheet(page)
  await row(page, '手机号').click()
  await page.getByRole('textbox', { name: '手机号' }).fill(phone.slice(0, 3) + phone.slice(-4))
  await confirmSheet(page)
  await row(page, '到访时间').click()
  await confirmSheet(page)
  await button(page, '下一步').click()
  await page.getByRole('checkbox', { name }).click()
  await button(page, '是，合并为一位客户').click()
  await waitForTopPage(page, '/plapp-aicard/visitorOrder/create')
  const created = page.waitForRequest(request => /\/app\/visit(?:\?|$)/.test(request.url()))
  await button(page, '创建').click()
  expect((await created).postDataJSON()).toMatchObject({ customerId: id, name })
})
