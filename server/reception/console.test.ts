import { expect, it, vi } from 'vitest'
import { consultantStatus, fetchManagerLogApi, fetchRemindReconnectApi, managerEnd, managerStart } from '@/api/console'
import { getTodoList } from '@/api/customerDetail'
import { lastReceive } from '@/api/virtualVisit'
import { fetchAudioFailApi, fetchVisitAudioPageApi, startVisitAudio, stopVisitAudio, visitAudioRunning } from '@/api/visitManager'
import { fetchAddVisitApi } from '@/api/visitOrder'
import { asUser } from '../core/asUser'
import { formatTimestamp } from '../core/texts'
import { recordingOf } from '../recordings/recordings'
import { visitOf, visits } from '../visits/visits'
import { initialOf } from './initials'

const shen = { id: '', saleId: '105' }

/** Badges take seconds to answer. In this test, all timers run 20 times as fast, but none ends before what is done `meanwhile`. */
const wait = setTimeout
let meanwhile: Promise<unknown> = Promise.resolve()
vi.stubGlobal('setTimeout', (run: (...input: unknown[]) => void, ms = 0, ...input: unknown[]) => wait(() => meanwhile.then(() => run(...input)), ms / 20))

it('shows the front desk and the consultant the same reception state, even when the badge fails', async () => {
  const [desk, consultant] = [await asUser('13600002114'), await asUser('13600002105')]
  async function both() {
    const { receptionList, inReception, free } = (await desk(consultantStatus))!
    const cards = [...receptionList, ...inReception, ...Object.values(free).flat()].filter(({ saleId }) => saleId === shen.saleId)
    expect(cards.length).toBe(1)
    const { data: running } = await consultant(visitAudioRunning)
    expect(running?.serviceStatus ?? 2).toBe(cards[0]!.status)
    return cards[0]!
  }

  expect(await both()).toMatchObject({ status: 2, online: false })
  await desk(fetchRemindReconnectApi, { userId: shen.saleId })
  const starting = desk(managerStart, shen)
  meanwhile = vi.waitUntil(async () => (await consultant(visitAudioRunning)).data, { interval: 5 }).then(both)
  expect(await meanwhile).toMatchObject({ status: 3 })
  // The badge's battery is low, so it misses the first command.
  expect(await starting).toMatchObject({ code: '1' })
  const failed = await both()
  expect(failed.status).toBe(5)
  await desk(fetchAudioFailApi, { virtuallyId: failed.id, type: 1 })
  const startVisitTime = formatTimestamp(Date.now() - 1800000)
  expect(await desk(managerStart, { ...shen, startVisitTime })).toMatchObject({ code: '0' })
  const running = await both()
  expect(running.status).toBe(1)
  expect(running.startVisitTime).not.toBe(startVisitTime)

  expect(await desk(managerEnd, { ...shen, endVisitTime: running.startVisitTime })).toMatchObject({ code: '1' })
  expect((await both()).status).toBe(6)
  await desk(fetchAudioFailApi, { virtuallyId: running.id, type: 2 })
  expect(await desk(managerEnd, { ...shen, endVisitTime: running.startVisitTime })).toMatchObject({ code: '0' })
  expect((await both()).status).toBe(2)
  expect((await desk(fetchManagerLogApi))!.logs[0]!.log[0]).toMatchObject({ id: running.id, startVisitTime: running.startVisitTime, saleName: '沈立' })
  await expect(consultant(consultantStatus)).rejects.toMatchObject({ data: null })
})

it.each([
  { who: 'at once', saleId: '101', phone: '13600002085' },
  { who: 'only to the second request', saleId: '105', phone: '13600002105' },
])('ends a reception only once if the desk and the consultant end it together: badge responds $who', async ({ saleId, phone }) => {
  const [desk, consultant] = [await asUser('13600002114'), await asUser(phone)]
  const waiting = async () => Number((await consultant(fetchVisitAudioPageApi, { page: 1, size: 10 })).total)
  const before = await waiting()
  await consultant(startVisitAudio, { model: 2 })
  const ending = desk(managerEnd, { id: '', saleId })
  meanwhile = vi.waitUntil(async () => (await consultant(visitAudioRunning)).data?.serviceStatus === 4, { interval: 5 })
    .then(() => consultant(stopVisitAudio, { model: 2 }))
  expect(await Promise.all([ending, meanwhile])).toMatchObject([{ code: '0' }, { code: '0' }])
  expect(await waiting()).toBe(before + 1)
})

it('refuses to end a reception that is already over, and keeps the next reception running', async () => {
  const [desk, consultant] = [await asUser('13600002114'), await asUser('13600002085')]
  await consultant(startVisitAudio, { model: 2 })
  const { id } = (await consultant(visitAudioRunning)).data!
  await consultant(stopVisitAudio, { model: 2 })
  await consultant(startVisitAudio, { model: 2 })
  expect(await desk(managerEnd, { id, saleId: '101' })).toMatchObject({ code: '1' })
  expect(await consultant(stopVisitAudio, { model: 2 })).toMatchObject({ code: '0' })
})

it('adds the recording of a reception to the visit order that the desk created for it', async () => {
  const [desk, consultant] = [await asUser('13600002114'), await asUser('13600002085')]
  const order = { phone: '13911115555', name: '李晓明', userId: '101', visitTime: formatTimestamp(Date.now()) } as Parameters<typeof fetchAddVisitApi>[0]
  const id = await desk(fetchAddVisitApi, order)
  expect(await consultant(getTodoList, { tavoId: visitOf(id)!.customerId })).toEqual([])
  const before = visits.length
  await consultant(startVisitAudio, { model: 2 })
  await consultant(stopVisitAudio, { model: 2 })
  await vi.waitUntil(() => visitOf(id)!.recordingIds.length, { timeout: 5000 })
  expect(visits.length).toBe(before)
  expect(await consultant(lastReceive)).toMatchObject({ mateVisitId: id, customerInfo: { name: '李晓明' } })
})

it('adds a waiting recording to a visit order that is created later', async () => {
  const consultant = await asUser('13600002085')
  const { content } = await consultant(fetchVisitAudioPageApi, { page: 1, size: 10 })
  const waiting = recordingOf(content!.findLast(({ mateAudioId }) => mateAudioId !== '0')!.mateAudioId!)!
  const order = { phone: '13911116666', name: '李晓明', userId: '101', visitTime: formatTimestamp(waiting.startTime) } as Parameters<typeof fetchAddVisitApi>[0]
  expect(visitOf(await consultant(fetchAddVisitApi, order))!.recordingIds).toEqual([waiting.id])
})

it('receives the recording stored on a badge when the badge is online again', async () => {
  const [desk, consultant] = [await asUser('13600002114'), await asUser('13600002103')]
  await consultant(stopVisitAudio, { model: 2 })
  await desk(fetchRemindReconnectApi, { userId: '103' })
  await vi.waitUntil(async () => (await consultant(lastReceive))!.mateAudioIds!.length, { timeout: 5000 })
})

it('finds the first letter of a name, in pinyin for Chinese names, and "#" for others', () => {
  const names = { '陈婉清': 'C', '欧阳若兰': 'O', '周启航': 'Z', '阿依古丽': 'A', 'Tom': 'T', ' 许静宜': 'X', '韩立新': 'H', '单晓棠': 'S', '2号': '#', '': '#' }
  expect(Object.fromEntries(Object.keys(names).map(name => [name, initialOf(name)]))).toEqual(names)
})
