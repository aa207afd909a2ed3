import type { Page } from 'playwright-core'
import type { Customer } from '../server/customers/customers'
import { expect, it } from 'vitest'
import { collaborations } from '../server/customers/collaborations'
import { customers } from '../server/customers/customers'
import { todosOf } from '../server/customers/customerTodos'
import { button, goTo, openApp, openSignedIn, useApp, waitForTopPage } from './app'

useApp(context => context.grantPermissions(['clipboard-read', 'clipboard-write']))

const DETAIL = '/plapp-customer/detail/index'
const colleague = '13600002106'
/** A customer who isn't shared yet and has no reminders, because the customer's page would show these first. */
const isCalm = (customer: Customer) => !todosOf(customer).length && !collaborations.get(customer.id)?.members.length
const { id, name } = customers
  .filter(({ consultantId, estateId }) => consultantId === '101' && estateId === '501')
  .find(customer => customer.valid && customer.dizevId && customer.zeVovozId && isCalm(customer))!

const heading = (page: Page) => page.locator('strong').getByText(name, { exact: true })

it('shares a customer for viewing, then for editing, and removes the colleague again', async () => {
  const [mine, theirs] = [await openSignedIn(`${DETAIL}?id=${id}`), await openSignedIn(`${DETAIL}?id=${id}`, colleague)]
  await theirs.getByText('暂无权限').waitFor()

  await button(mine, '知道了').click()
  await button(mine, '更多操作').click()
  await button(mine, '分享客户').click()
  await button(mine, '邀请协作者').click()
  const [chosen, next] = ['许静宜', '罗小曼'].map(name => mine.getByRole('checkbox', { name }))
  await chosen!.click({ trial: true }) // waits until nothing moves
  const place = await next!.boundingBox()
  await chosen!.click()
  expect(await next!.boundingBox(), 'the place of the next colleague').toEqual(place)
  await mine.goBack()
  await button(mine, '邀请协作者').click()
  await mine.getByRole('checkbox', { name: '许静宜', checked: false }).dblclick({ delay: 100 })
  await mine.getByPlaceholder('搜索项目成员').fill('罗')
  await button(mine, '搜索').click()
  await mine.getByRole('checkbox', { name: '许静宜' }).waitFor({ state: 'detached' })
  await mine.getByRole('checkbox', { name: '罗小曼' }).click()
  await button(mine, '下一步').click()
  await button(mine, '提交').click()
  await mine.getByText('邀请成功').waitFor()

  await button(theirs, /点击重试/).click()
  await heading(theirs).waitFor()
  await button(theirs, '知道了').click()
  const changeSomething = () => theirs.getByRole('button', { name: '删除', exact: true }).first().click()
  await changeSomething()
  await theirs.getByText('无操作权限').waitFor()
  await button(theirs, '取消').click()

  await button(mine, '更多操作').click()
  await button(mine, '分享客户').click()
  await button(mine, '协作者').click()
  await mine.getByText('协作者（2）').waitFor()
  await button(mine, '可查看').click()
  await button(mine, '可编辑').click()
  await expect.poll(() => mine.getByRole('button', { name: '可查看', exact: true }).count()).toBe(1)
  await changeSomething()
  await button(theirs, '删除并提交反馈').waitFor()

  await button(mine, '可查看').click()
  await button(mine, '移除').click()
  await mine.getByRole('dialog', { name: '用户移除' }).getByRole('button', { name: '移除' }).click()
  await mine.getByText('协作者（1）').waitFor()
  await expect.poll(() => mine.getByText('许静宜').locator('visible=true').count()).toBe(0)
  await button(mine, '移除所有协作者').click()
  await button(mine, '移除').click()
  await mine.getByText('协作者（0）').waitFor()
  const faces = button(mine, '协作者').locator('img')
  expect(await faces.count()).toBe(2)
  await button(mine, '返回').click()
  await expect.poll(() => faces.count()).toBe(0)
  await theirs.reload()
  await theirs.getByText('暂无权限').waitFor()
})

it('lets the consultant decide in the chat who may open a customer, and end all sharing at once', async () => {
  const [mine, theirs] = [await openSignedIn(), await openSignedIn(undefined, '13600002105')]
  const book = '/plapp-customer/customer/index'
  const lookUp = async (path: string) => {
    await goTo(theirs, `/plapp-customer/detail/redirect?id=${id}`)
    await waitForTopPage(theirs, path)
  }
  for (const [at, answer] of ['拒绝', '同意'].entries()) {
    await goTo(theirs, book)
    await waitForTopPage(theirs, book)
    await lookUp('/plapp-customer/detail/visitor')
    await button(theirs, '发送请求').click()
    await goTo(mine, '/pages/messageChat/index?type=C2C&chatId=bot-reception')
    const applications = mine.getByRole('article').filter({ hasText: '客户权限申请' }).filter({ hasText: name })
    await applications.nth(at).getByRole('button', { name: answer }).click()
    await waitForTopPage(mine, DETAIL)
  }
  await lookUp(DETAIL)

  await goTo(mine, book)
  await button(mine, '客户分组').click()
  await button(mine, '关闭').click()
  await mine.getByRole('dialog', { name: '关闭全部客户分享' }).getByRole('button', { name: '关闭' }).click()
  await mine.getByText('关闭全部我共享的').waitFor({ state: 'detached' })
  await lookUp('/plapp-customer/detail/visitor')
})

it('shows a customer to anyone with the share link until the link is switched off', async () => {
  const mine = await openSignedIn(`/plapp-customer/collaborator/share-setting?tavoId=${id}`)
  await mine.getByRole('switch').click()
  await mine.getByRole('radio', { name: '互联网上获得链接的人可查看' }).click()
  // Safari doesn't let a page copy when a request came between the tap and the copying.
  await mine.evaluate(() => {
    document.execCommand = () => false
    navigator.clipboard.writeText = async () => {
      Reflect.deleteProperty(navigator.clipboard, 'writeText')
      throw new Error('refused')
    }
  })
  await button(mine, '复制分享链接').click()
  await button(mine, '复制').click()
  await mine.getByText('复制成功').waitFor()
  const link = new URL(await mine.evaluate(() => navigator.clipboard.readText()))

  const outside = await openApp(link.hash)
  await waitForTopPage(outside, '/plapp-customer/share-detail/index')
  await heading(outside).waitFor()
  await outside.getByText('卖点触达').waitFor()
  expect(await outside.getByRole('button', { name: /删除|编辑|查看录音/ }).count()).toBe(0)

  const theirs = await openSignedIn(link.hash.slice(1), colleague)
  await theirs.getByText('户型讲解').click()
  await theirs.getByRole('button', { name: /^(?:\+ |1\b)/ }).first().click()
  await theirs.getByText('暂无评论').waitFor()
  expect(await theirs.getByLabel('评论', { exact: true }).count()).toBe(0)

  await mine.getByRole('switch').click()
  await button(mine, '确认').click()
  await outside.reload()
  await outside.getByText('链接分享已关闭').waitFor()
})

it('keeps a memo and a comment that the server refused, and saves the memo later', async () => {
  const page = await openSignedIn(`${DETAIL}?id=${id}`)
  await button(page, '知道了').click()
  const refuse = (path: RegExp) => page.route(path, route => route.fulfill({ json: { code: '1', msg: '稍后再试', data: null } }), { times: 1 })
  const memo = page.getByLabel('备忘', { exact: true })
  await refuse(/\/memo\?/)
  await button(page, '备忘提醒').click()
  await memo.fill('周六带合同')
  await button(page, '关闭').click()
  await page.getByText('稍后再试').waitFor()
  await button(page, '备忘提醒').click()
  expect(await memo.inputValue()).toBe('周六带合同')
  await page.getByText('最新编辑').waitFor()

  const everything = /\/customer\/(?:memo|customer\/detail)/
  await page.route(everything, route => route.fulfill({ json: { code: '1', msg: '稍后再试', data: null } }))
  await memo.fill('周日带合同')
  await button(page, '关闭').click()
  await button(page, '更多操作').click()
  await button(page, '变更记录').click()
  await waitForTopPage(page, '/plapp-customer/detail/historyList')
  await page.goBack()
  await button(page, /点击重试/).waitFor()
  await page.unroute(everything)
  await button(page, /点击重试/).click()
  await button(page, '备忘提醒').click()
  expect(await memo.inputValue()).toBe('周日带合同')
  await button(page, '关闭').click()

  await refuse(/\/comment\/add/)
  const comment = page.getByLabel('评论', { exact: true })
  await button(page, '全部评论').click()
  await comment.fill('下次先讲学区')
  await button(page, '发送').click()
  await page.getByText('稍后再试').waitFor()
  await button(page, '关闭').click()
  await button(page, '全部评论').click()
  expect(await comment.inputValue()).toBe('下次先讲学区')

  await page.reload()
  await button(page, '备忘提醒').click()
  await expect.poll(() => memo.inputValue()).toBe('周日带合同')
})

it('shows reminders only to users who may edit the customer, and lets others request access', async () => {
  const due = customers
    .filter(({ consultantId, estateId, valid }) => consultantId === '101' && estateId === '501' && valid)
    .find(customer => todosOf(customer).some(({ status, linkCode }) => !status && linkCode === 'zevovoz_visit_new'))!
  const open = async (who?: string) => {
    const page = await openSignedIn(`${DETAIL}?id=${due.id}`, who)
    await button(page, '知道了').click()
    return page
  }
  const choices = async (page: Page) => {
    await button(page, '更多操作').click()
    return page.locator('li:visible', { has: page.getByRole('button', { name: /^(?:分享客户|变更记录|关注客户|置为无效|打印)$/ }) }).allInnerTexts()
  }
  const memo = (page: Page) => page.getByLabel('备忘', { exact: true })

  const owner = await open()
  await button(owner, '忽略提醒').waitFor()
  await button(owner, '关闭').click()
  expect(await choices(owner)).toEqual(['分享客户', '变更记录', '关注客户', '置为无效', '打印'])
  await button(owner, '分享客户').click()
  await button(owner, '邀请协作者').click()
  await owner.getByRole('checkbox', { name: '罗小曼' }).click()
  await owner.getByRole('checkbox', { name: '韩立新' }).click()
  await button(owner, '下一步').click()
  await button(owner, '可查看').click()
  await button(owner, '可编辑').click()
  await button(owner, '提交').click()
  await owner.getByText('邀请成功').waitFor()

  for (const editor of ['13600002107', '13600002104']) {
    const page = await open(editor)
    await button(page, '忽略提醒').waitFor()
    await button(page, '关闭').click()
    expect(await choices(page)).toEqual(['变更记录', '关注客户', '置为无效', '打印'])
  }

  const viewer = await open(colleague)
  await button(viewer, '备忘提醒').click()
  await expect.poll(() => memo(viewer).isEnabled()).toBe(true)
  expect(await memo(viewer).isEditable()).toBe(false)
  expect(await button(viewer, '忽略提醒').count()).toBe(0)
  await button(viewer, '关闭').click()
  expect(await choices(viewer)).toEqual(['变更记录', '打印'])

  const outsider = await openSignedIn(undefined, '13600002105')
  await goTo(outsider, `/plapp-customer/detail/redirect?id=${due.id}`)
  await waitForTopPage(outsider, '/plapp-customer/detail/visitor')
  await button(outsider, '发送请求').click()
  await outsider.getByText('已发送申请，请等待审核结果').waitFor()

  await outsider.route('**/user-authority*', route => route.fulfill({ json: { code: '403', msg: '暂无权限', data: null } }))
  await goTo(outsider, `/plapp-customer/detail/redirect?id=${id}`)
  await outsider.waitForURL(({ hash }) => hash.startsWith(`#/plapp-customer/detail/visitor?id=${id}`))
})
