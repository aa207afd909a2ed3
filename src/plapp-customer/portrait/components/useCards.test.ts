import type { PortraitScope } from '@/api/portrait'
import { beforeEach, expect, it, vi } from 'vitest'
import { setSender } from '@/api/endpoint'
import { fetchGraphListApi, graphIntellijClass } from '@/api/portrait'
import { useCards } from './useCards'

vi.mock('@/kit/pages', () => ({ onUnload: () => {} }))
vi.mock('@/pl-base/utils/log', () => ({ logFailure: () => {} }))

const answers: (() => void)[] = []
beforeEach(() => {
  answers.length = 0
  setSender(async ({ url, input }) => {
    if (url === fetchGraphListApi.path)
      return { code: '0', data: { graphList: (input as { fromApp?: true }).fromApp ? [{ id: '1', fieldCode: 'tag_rooms', source: 'tag', days: null }] : [] } }
    await new Promise<void>(resolve => answers.push(resolve))
    const { days, source } = input as { days: number, source?: string }
    return { code: '0', data: url === graphIntellijClass.path ? { classes: [{ name: '学区', count: 9 }] } : { count: source && days } }
  })
})

it('shows the numbers of the period chosen last, even if older answers arrive later', async () => {
  let days = 30
  const { cards, load } = useCards(() => ({ days }) as unknown as PortraitScope, () => undefined)
  const former = load()
  await vi.waitUntil(() => answers.length === 1)
  days = 7
  const latest = load()
  await vi.waitUntil(() => answers.length === 2)
  for (const answer of answers.reverse())
    answer()
  await Promise.all([former, latest])
  expect(cards.value.map(({ count }) => count)).toEqual([7])
})

it('ignores classes that arrive after the cards were reloaded', async () => {
  const { cards, load, classify } = useCards(() => ({ days: 30 }) as unknown as PortraitScope, () => undefined)
  async function drawn(request: Promise<unknown>) {
    await vi.waitUntil(() => answers.length)
    answers.pop()!()
    await request
  }
  await drawn(load())
  const former = classify(cards.value[0]!)
  const [late] = answers.splice(0)
  await drawn(load())
  late!()
  await former
  expect(cards.value).toMatchObject([{ count: 30 }])
  expect(cards.value[0]!.classes).toBeUndefined()
})
