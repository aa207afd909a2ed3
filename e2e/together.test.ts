import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { personOf } from '../server/account/people'
import { assessmentsIn, assessmentsOf, batchIdOf } from '../server/assessment/assessments'
import { changesIn } from '../server/assessment/meetingRecords'
import { meetings } from '../server/assessment/meetings'
import { memberOf } from '../server/customers/collaborations'
import { choices, customerOf } from '../server/customers/customers'
import { button, goTo, openSignedIn, useApp } from './app'

useApp()

type Step = (page: Page) => Promise<unknown>
interface Person {
  id: string
  /** Opens what both people are going to change. */
  open: Step
  /** Changes a part of it, and saves. */
  change: Step
}

function opens(address: string, text: string): Step {
  return async (page) => {
    await goTo(page, address)
    await page.getByText(text).first().waitFor()
  }
}

// ── Assessment tables ───────────────────────────────────────────────────────

const waiting = assessmentsIn('501').filter(({ status }) => status === 0)
const shared = waiting.find(({ customer }) => customer.consultantId !== '101' && memberOf(customer, '101')?.authority === 'EDIT')!
const own = waiting.find(({ customer }) => customer.consultantId === '101')!

const QUESTION = '购房目的'
const table = opens(`/plapp-beta/collect-cus-info/index?eventRecordId=${shared.id}`, QUESTION)
const portraitOf = ({ customer }: typeof own) => opens(`/plapp-customer/detail/index?id=${customer.id}`, QUESTION)

function answer(title: string, option: string): Step {
  return async (page) => {
    await page.getByRole('button', { name: title }).click()
    await page.locator('article:not([inert])').getByRole('button', { name: option, exact: true }).click()
    await button(page, '提交').click()
    await page.getByText('盘客收集表提交完成').waitFor()
  }
}

const asStored = opens(`/plapp-beta/dizev/dizevDetail/detail?eventRecordId=${own.id}`, QUESTION)
const discussed = opens(`/plapp-beta/guest-reception-sop/index?id=${own.customer.id}&customerId=${own.customer.dizevId}&visitId=${own.visit.id}&stage=2&type=4`, QUESTION)

function correct(title: string, option: string): Step {
  return async (page) => {
    await page.getByRole('button', { name: title }).click()
    await button(page, '编辑').click()
    await button(page, option).click()
    await button(page, '确定').click()
    await page.getByText('编辑成功').waitFor()
  }
}

const concerns = choices.concerns.filter(concern => !own.customer.profile.concerns.includes(concern))
const addConcern = (at: number) => correct('客户关注点', concerns[at]!)
const named = (...places: number[]) => places.map(at => new RegExp(`^客户关注点.*${concerns[at]}`))

const meeting = meetings.find(meeting => !meeting.ignored && changesIn(meeting).some(({ fieldName }) => fieldName === '购房预算'))!
const talkedAbout = customerOf(meeting.customerId)!
async function correctAll(page: Page) {
  await button(page, '一键更正').dblclick({ delay: 60 })
  await page.getByText('画像变动已更新').waitFor()
}

async function submitPayment(page: Page) {
  await page.locator('section', { has: page.getByRole('heading', { name: '付款方式' }) }).last().getByRole('button', { name: '修改' }).click()
  await button(page, '公积金贷款').click()
  await button(page, '确定').click()
  await button(page, '提交').click()
  await page.getByText('客户数据核对完成').waitFor()
}

// ── Words of a talk point ───────────────────────────────────────────────────

async function words(page: Page) {
  await goTo(page, '/plapp-aicard/resouce/detail?id=21030')
  await button(page, '话术点').click()
  await page.getByRole('button', { name: /^教育配套/ }).click()
  await page.getByRole('link', { name: '教育配套' }).click()
  await page.getByText('修改提示词').waitFor()
}

function addWord(word: string): Step {
  return async (page) => {
    await button(page, '新增').click()
    await page.getByPlaceholder('请输入提示词').fill(word)
    await button(page, '确定').click()
    await page.getByText(word).waitFor()
    await button(page, '确定').click()
    await page.getByText('修改提示词').waitFor({ state: 'hidden' })
  }
}

// ── Changes by two people at once ───────────────────────────────────────────

it.each<[what: string, first: Person, second: Person, read: Step, both: (string | RegExp)[]]>([
  [
    'two answers in a table',
    { id: shared.customer.consultantId, open: table, change: answer(QUESTION, '给父母') },
    { id: '101', open: table, change: answer('意向户型', '复式') },
    portraitOf(shared),
    [/^购房目的.*给父母/, /^意向户型.*复式/],
  ],
  [
    'a manager\'s correction, and the consultant\'s check of the customer data',
    { id: '104', open: asStored, change: correct(QUESTION, '给父母') },
    { id: '101', open: opens(`/plapp-beta/dizev/index?messageId=${own.id}`, QUESTION), change: submitPayment },
    portraitOf(own),
    [/^购房目的.*给父母/, /^付款方式.*公积金贷款/],
  ],
  [
    'two options of one answer',
    { id: '104', open: asStored, change: addConcern(0) },
    { id: '101', open: asStored, change: addConcern(1) },
    portraitOf(own),
    named(0, 1),
  ],
  [
    'an option added to an answer, and another added in a meeting',
    { id: '101', open: asStored, change: addConcern(2) },
    { id: '104', open: discussed, change: addConcern(3) },
    portraitOf(own),
    named(2, 3),
  ],
  [
    'a corrected answer, not overwritten by the corrections from a meeting',
    { id: '101', open: opens(`/plapp-beta/dizev/dizevDetail/detail?eventRecordId=${assessmentsOf(talkedAbout).at(-1)!.id}`, QUESTION), change: correct('购房预算', '600万以上') },
    { id: '104', open: opens(`/plapp-beta/guest-reception-sop/record?id=${meeting.id}&tavoId=${meeting.customerId}`, '一键更正'), change: correctAll },
    opens(`/plapp-customer/detail/index?id=${meeting.customerId}`, QUESTION),
    [/^购房预算.*600万以上/],
  ],
  [
    'two words of a talk point',
    { id: '104', open: words, change: addWord('重点小学') },
    { id: '108', open: words, change: addWord('国际学校') },
    words,
    ['重点小学', '国际学校'],
  ],
])('keeps the changes of both users: %s', async (_, first, second, read, both) => {
  const signIn = ({ id }: Person) => openSignedIn(undefined, personOf(id)!.phone)
  const [one, other] = await Promise.all([signIn(first), signIn(second)])
  await Promise.all([first.open(one), second.open(other)])
  await first.change(one)
  await second.change(other)
  const reader = await signIn(first)
  await read(reader)
  for (const name of both)
    await reader.getByRole('button', { name }).first().waitFor()
})

it('keeps the typed text of a table that was submitted elsewhere, and lowers the unfinished count', async () => {
  const batch = `/plapp-beta/dizev/index?type=1&messageId=${batchIdOf('101')}`
  const [one, other] = await Promise.all([openSignedIn(batch), openSignedIn(batch)])
  const words = one.getByLabel('客户白描')
  await words.fill('周末带父母再来')
  const left = async () => Number.parseInt(await one.getByRole('heading', { name: '组客户数据待核对' }).textContent() ?? '')
  const before = await left()
  await button(other, '提交').click()
  await other.getByText('提交成功').waitFor()
  await button(one, '提交').click()
  await one.getByText('已提交/暂不可提交').waitFor()
  expect(await words.inputValue()).toBe('周末带父母再来')
  expect(await left()).toBe(before - 1)
})
