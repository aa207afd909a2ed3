import { beforeEach, expect, it, vi } from 'vitest'
import { GET, LOGIN_TAG, POST } from './core'

const send = vi.hoisted(() => vi.fn())
const whenInSync = vi.hoisted(() => vi.fn((): true | Promise<boolean> => true))
const setToken = vi.hoisted(() => vi.fn())
let estate: string
let token: string
vi.mock('@/kit/network', () => ({ send, upload: () => {} }))
vi.mock('@/kit/pages', () => ({ trackTopPage: () => () => true }))
vi.mock('@/kit/feedback', () => ({ toast: () => {}, withLoading: (task: () => unknown) => task() }))
vi.mock('../session/workspace', () => ({ whenInSync }))
vi.mock('../session/leave', () => ({ forgetLogin: () => {} }))
vi.mock('../utils/log', () => ({ masked: () => '' }))
vi.mock('../utils/storage', () => ({ getToken: () => token, setToken, getEstateInfoSync: () => ({ id: estate }) }))
vi.spyOn(console, 'debug').mockImplementation(() => {})

beforeEach(() => {
  [estate, token] = ['501', 'known']
  send.mockReset()
})

it('sends equal simultaneous requests once, unless the project or the user has changed', async () => {
  send.mockImplementation(async ({ data }) => ({ status: 200, data: { code: '0', data } }))
  const write = (name: string) => POST({ url: '/visit', params: { name } })
  const answers = await Promise.all([write('a'), write('a'), write('b')])
  expect(answers.map(({ data }) => data)).toEqual([{ name: 'a' }, { name: 'a' }, { name: 'b' }])
  expect(send).toHaveBeenCalledTimes(2)
  await write('a')
  expect(send).toHaveBeenCalledTimes(3)

  const former = GET({ url: '/customers' })
  estate = '504'
  const latter = GET({ url: '/customers' })
  token = 'other'
  await Promise.all([former, latter, GET({ url: '/customers' })])
  expect(send).toHaveBeenCalledTimes(6)
})

it('asks again after a request that changed something, even if that was a GET', async () => {
  const answers: (() => void)[] = []
  send.mockImplementation(({ url }) => new Promise((resolve) => {
    const answer = () => resolve({ status: 200, data: { code: '0', data: url.includes('/done') ? null : {} } })
    url.includes('/done') ? answer() : answers.push(answer)
  }))
  const before = GET({ url: '/memo' })
  await GET({ url: '/memo/done' })
  const after = GET({ url: '/memo' })
  expect(answers).toHaveLength(2)
  answers.forEach(answer => answer())
  await Promise.all([before, after])
})

it.each([
  ['a GET', () => GET({ url: '/share' })],
  ['a POST for a page of a list', () => POST({ url: '/recordings', params: { page: 1 } })],
])('asks again if %s has had no answer for ten seconds', async (_, read) => {
  vi.useFakeTimers()
  send.mockReturnValueOnce(new Promise(() => {})).mockResolvedValue({ status: 200, data: { code: '0', data: 'found' } })
  read()
  read()
  expect(send).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(10000)
  await expect(read()).resolves.toMatchObject({ data: 'found' })
  vi.useRealTimers()
})

it('cancels a request if the user changes the project before it is sent', async () => {
  whenInSync.mockResolvedValueOnce(true)
  const save = POST({ url: '/memo' })
  estate = '504'
  await expect(save).rejects.toMatchObject({ code: '-98' })
  expect(send).not.toHaveBeenCalled()
})

it('ignores the answer to an older login', async () => {
  send.mockResolvedValue({ status: 200, data: { code: '0', data: 'late' } })
  const login = POST({ url: '/login', params: { [LOGIN_TAG]: true } })
  token = 'newer'
  await expect(login).rejects.toBeDefined()
  expect(setToken).not.toHaveBeenCalled()
})

it('treats an empty gateway answer as a network error, and passes on an error page', async () => {
  send.mockResolvedValueOnce({ status: 502, data: '' })
  await expect(GET({ url: '/customers' })).rejects.toMatchObject({ code: '-98' })
  const page = '<html>Bad Gateway</html>'
  send.mockResolvedValueOnce({ status: 502, data: page })
  await expect(GET({ url: '/customers' })).rejects.toBe(page)
})

it('sends `inTurn` requests one after the other, and cancels them when the project changes', async () => {
  const answers: ((answer: unknown) => void)[] = []
  send.mockImplementation(() => new Promise(resolve => answers.push(resolve)))
  const sent = () => send.mock.calls.map(([{ data }]) => data.shown)
  const set = (shown: boolean) => POST({ url: '/card', params: { shown }, inTurn: true })
  const answer = () => answers.shift()!({ status: 200, data: { code: '0' } })
  const first = set(false)
  const second = set(true)
  expect(sent()).toEqual([false])
  answer()
  await first
  await expect.poll(sent).toEqual([false, true])
  const late = set(false)
  estate = '504'
  answer()
  await second
  await expect(late).rejects.toMatchObject({ code: '-98' })
  expect(sent()).toHaveLength(2)
})

it('sends the next request within ten seconds if an `inTurn` request gets no answer', async () => {
  vi.useFakeTimers()
  send.mockReturnValueOnce(new Promise(() => {})).mockResolvedValue({ status: 200, data: { code: '0' } })
  POST({ url: '/link', inTurn: true })
  const next = GET({ url: '/link' })
  await vi.advanceTimersByTimeAsync(10000)
  await expect(next).resolves.toMatchObject({ code: '0' })
  vi.useRealTimers()
})
