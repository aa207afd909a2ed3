// What a page has shown, or the user has typed, for one choice never appears under the next choice.
import type { Locator, Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { customers } from '../server/customers/customers'
import { todosOf } from '../server/customers/customerTodos'
import { visitsBy } from '../server/customers/customerVisits'
import { visits } from '../server/visits/visits'
import { button, holdRequests, openSignedIn, useApp } from './app'

useApp()
const manager = '13600002104'
const words = (page: Page, text: string | RegExp) => page.getByText(text).locator('visible=true').first()

const returned = customers.find(customer => customer.consultantId === '101' && customer.zeVovozId && customer.valid && !todosOf(customer).length
  && visitsBy(customer).filter(({ special, recordingIds }) => !special && recordingIds.length).length > 1)!
const visit = visits.find(({ estateId, userId, special }) => estateId === '501' && userId === '101' && !special)!

interface Choice {
  address: string
  who?: string
  lead?: (page: Page) => Promise<void>
  former: (page: Page) => Locator
  choose: (page: Page) => Promise<void>
}
const choices: Record<string, Choice> = {
  'the visits of the previous type': {
    address: '/plapp-aicard/aiCard/cardList',
    who: manager,
    former: page => words(page, /^\d{3}\*{4}\d{4}$/),
    choose: async (page) => {
      await button(page, '全部来访').click()
      await button(page, '特殊来访').click()
    },
  },
  'the score of the previous visit': {
    address: `/plapp-customer/detail/index?id=${returned.id}`,
    lead: page => button(page, '知道了').click(),
    former: page => words(page, 'AI评定'),
    choose: page => page.getByRole('button', { name: /^首访/ }).first().click(),
  },
  'the counts of the previous tab': {
    address: '/plapp-aicard/voiceShareList/index',
    lead: page => page.getByRole('button', { name: '浏览记录' }).first().click(),
    former: page => words(page, /^\d+次$/),
    choose: page => page.getByRole('tab', { name: '收听量' }).click(),
  },
}

it.each(Object.entries(choices))('hides %s while the new choice loads', async (_, { address, who, lead, former, choose }) => {
  const page = await openSignedIn(address, who)
  await lead?.(page)
  await former(page).waitFor()
  const answer = await holdRequests(page, /^(?!.*\.js$)/)
  await choose(page)
  await former(page).waitFor({ state: 'hidden' })
  await answer()
  await former(page).waitFor()
})

it('forgets an unsaved visit status when the user goes back', async () => {
  const page = await openSignedIn(`/plapp-aicard/visitorDetail/customer?id=${visit.id}`)
  const ticked = () => page.locator('[aria-pressed=true]').allInnerTexts()
  for (let time = 0; time < 2; time++) {
    await page.getByRole('button', { name: /^来访状态/ }).click()
    expect(await ticked()).toEqual(['有效'])
    await button(page, '参加活动').click()
    await page.goBack()
  }
})

it('clears the comment draft after sending, even if its sheet was closed meanwhile', async () => {
  const page = await openSignedIn('/plapp-aicard/resouce/detail?id=2001')
  const field = page.getByPlaceholder('发现接待中的不足之处')
  await button(page, '评论').click()
  await field.fill('开场很好')
  await page.route('**/commentary/save*', async (route) => {
    await button(page, '关闭').click()
    await route.continue()
  })
  await button(page, '发送').click()
  await words(page, '评论成功').waitFor()
  await button(page, '评论').click()
  expect(await field.inputValue()).toBe('')
})
