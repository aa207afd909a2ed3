import type { Share } from '@/api/portrait'
import type { Condition } from '@/utils/conditions'
import process from 'node:process'
import { expect, it, onTestFinished } from 'vitest'
import { customerGroupCount, getCustomerList } from '@/api/customer'
import { fetchPageConfigApi, fetchPageConfigGroupSaveApi } from '@/api/pageConfig'
import { fetchConsultantWithoutAuthApi, fetchGraphApi, fetchGraphExportApi, fetchGraphListApi, updateSortShowApi } from '@/api/portrait'
import { setCommonCache } from '@/api/portraitCache'
import { excludeConditionsRepetition, mergeSets, OTHER } from '@/utils/conditions'
import { fromDate } from '@/utils/date'
import { asUser } from '../core/asUser'
import { conditionOn } from '../customers/customerFields'
import { customers } from '../customers/customers'
import { visits } from '../visits/visits'

const manager = await asUser('13600002104')
const nobody = await asUser()

const everybody = { startTime: '', endTime: '', unknownSwitch: 1 }
async function keyFor(tempCondition: { groupIds?: string[], conditions?: Condition[] }, more = {}): Promise<string> {
  const { key } = await manager(setCommonCache, { cacheStr: JSON.stringify({ tempCondition, ...more }) })
  return key
}

/** The condition that the app sends after a tap on this part of a chart. */
function tapped(fieldCode: string, fieldFormat: Condition['fieldFormat'], { code }: Share): Condition {
  const choice = code === OTHER ? { values: [], supportOther: true } : { values: [code!] }
  return { fieldCode, fieldFormat, narrows: true, ...choice }
}

const lately = ['2020-01-01 00:00:00', fromDate(Date.now() - 20 * 86400000, 'yyyy-MM-dd hh:mm:ss')]
it.each<[string, string[], Condition[]]>([
  ['all customers', ['1'], []],
  ['customers with reminders', ['2'], []],
  ['a filter on a single-choice field', ['0'], [conditionOn('tag_purpose', ['改善', '自住'])]],
  ['a filter on a multiple-choice field', ['0'], [conditionOn('tag_concerns', ['学区', '价格'])]],
  ['a filter on the time of the visit', ['0'], [conditionOn('last_event_time', lately)]],
])('shows the same number in each part of a chart as in the list behind it: %s', async (_, groupIds, conditions) => {
  const scope = { ...everybody, key: await keyFor({ groupIds, conditions }), tempCondition: { groupIds, conditions } }
  const { graphList } = await manager(fetchGraphListApi, scope)
  expect(graphList.length).toBeGreaterThan(8)
  for (const { fieldCode, fieldFormat } of graphList) {
    const { contentBodyList, otherContentBody } = await manager(fetchGraphApi, { ...scope, fieldCode })
    for (const share of [...contentBodyList, ...otherContentBody ? [otherContentBody] : []]) {
      const tempCondition = mergeSets({ groupIds, conditions }, { conditions: [tapped(fieldCode, fieldFormat, share)] })
      const { total } = await manager(getCustomerList, { page: 1, size: 1, groupId: '0', tempCondition })
      expect({ fieldCode, code: share.code, count: total }).toEqual({ fieldCode, code: share.code, count: share.count })
    }
  }
})

it('shows outsiders only the chart that was shared with them', async () => {
  const conditions = [conditionOn('tag_purpose', ['改善'])]
  const key = await keyFor({ groupIds: ['1'], conditions }, { shareCurrentFieldCode: 'tag_rooms' })
  const request = { ...everybody, key, fieldCode: 'tag_rooms', tempCondition: { conditions } }
  const shown = await nobody(fetchGraphApi, request)
  expect(shown.count).toBeGreaterThan(0)

  // Outsiders can't change the sender's choice of customers.
  const others = { groupIds: ['2'], conditions: [conditionOn('cus_name', ['沈'])] }
  expect(await nobody(fetchGraphApi, { ...request, tempCondition: others })).toEqual(shown)
  expect((await nobody(fetchGraphListApi, request)).graphList.map(({ fieldCode }) => fieldCode)).toEqual(['tag_rooms'])
  for (const refused of [{ ...request, fieldCode: 'tag_home' }, { ...request, fieldCode: 'cus_name' }, { ...request, key: 'guessed' }])
    await expect(nobody(fetchGraphApi, refused)).rejects.toMatchObject({ data: null })
  await expect(nobody(fetchConsultantWithoutAuthApi, { key: 'guessed' })).rejects.toMatchObject({ data: null })
  await expect(nobody(fetchGraphExportApi, request)).rejects.toMatchObject({ msg: '登录已失效' })
  await expect((await asUser('13600002085'))(fetchGraphExportApi, request)).rejects.toMatchObject({ msg: '暂无权限' })
})

it('does not list a hidden chart, unless that chart itself was shared', async () => {
  const { graphList: [first] } = await manager(fetchGraphListApi, { ...everybody, key: await keyFor({}), tempCondition: {} })
  await manager(updateSortShowApi, { id: first!.id, hasShow: false })
  const listed = async (more: object) => {
    const { graphList } = await nobody(fetchGraphListApi, { ...everybody, key: await keyFor({}, more), tempCondition: {} })
    return graphList.map(({ fieldCode }) => fieldCode)
  }
  expect(await listed({})).not.toContain(first!.fieldCode)
  expect(await listed({ shareCurrentFieldCode: first!.fieldCode })).toEqual([first!.fieldCode])
})

it('saves a filter as a group with exactly the customers that the filter showed', async () => {
  const conditions = excludeConditionsRepetition([conditionOn('last_event_time', lately), conditionOn('tag_concerns', ['学区', '价格']), { ...conditionOn('tag_concerns', ['地铁距离']), narrows: true }])
  const listed = async (groupId: string, more = {}) => {
    const { content } = await manager(getCustomerList, { page: 1, size: 1000, groupId, ...more })
    return content!.map(({ id }) => id)
  }
  const shown = await listed('0', { tempCondition: { groupIds: ['0'], conditions } })
  expect(shown.length).toBeGreaterThan(0)
  await manager(fetchPageConfigGroupSaveApi, { estateId: '501', groupName: '要地铁', rule: { conditions }, path: '' })
  const { bizId, count } = (await manager(fetchPageConfigApi, { estateId: '501' })).data.pinTopUps.find(({ name }) => name === '要地铁')!
  expect([count, await listed(bizId!)]).toEqual([shown.length, shown])
})

it('filters and counts ten thousand customers within seconds', async () => {
  const demoCustomers = customers.filter(({ estateId }) => estateId === '501')
  const visitOf = new Map(visits.map(visit => [visit.customerId, visit]))
  const [customerCount, visitCount] = [customers.length, visits.length]
  onTestFinished(() => {
    customers.length = customerCount
    visits.length = visitCount
  })
  for (let at = 0; at < 10000; at++) {
    const like = demoCustomers[at % demoCustomers.length]!
    customers.push({ ...like, id: `like-${at}`, dizevId: undefined, zeVovozId: undefined, thirdId: undefined })
    visits.push({ ...visitOf.get(like.id)!, id: `like-${at}`, customerId: `like-${at}`, recordingIds: [] })
  }
  const begun = process.cpuUsage()
  const tempCondition = { groupIds: ['0'], conditions: [conditionOn('tag_purpose', ['改善'])] }
  const { total } = await manager(getCustomerList, { page: 1, size: 10, groupId: '0', tempCondition })
  const { groupCounts } = await manager(customerGroupCount, { groupIds: ['0', '1', '2', '3', '901'], tempCondition })
  await manager(fetchGraphListApi, { ...everybody, key: await keyFor(tempCondition), tempCondition })
  expect(groupCounts).toMatchObject({ 0: total, 1: 10000 + demoCustomers.length })
  // If all visits were searched for each customer, this would take minutes.
  expect(process.cpuUsage(begun).user).toBeLessThan(5e6)
})
