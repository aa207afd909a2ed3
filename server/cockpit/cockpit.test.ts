import type { Endpoint } from '@/api/endpoint'
import { expect, it } from 'vitest'
import { cardStat, dataVisit } from '@/api/analytics'
import * as cockpit from '@/api/cockpit'
import { permission } from '@/api/organization'
import { boardAudio } from '@/api/recordingList'
import { boardVisit, customerRecord } from '@/api/visitList'
import { addDays, periodOfDays, toDay } from '@/utils/day'
import { statQuery } from '../analytics/testQueries'
import { asUser } from '../core/asUser'

const [manager, consultant] = [await asUser('13600002104'), await asUser('13600002085')]

const periodOf = (days: number) => periodOfDays([addDays(toDay(), 1 - days), toDay()])
const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)

it.each([
  [7, []],
  [30, []],
  [90, ['702']],
])('shows the same figures on cards, pages and lists: %i days, teams %j', async (days, teamIds) => {
  const request = { ...periodOf(days), teamIds }
  const listed = { ...request, page: 1, size: 1 }
  const visits = async (type: number) => (await manager(boardVisit, { ...listed, type })).total
  const recordings = async (type: string) => (await manager(boardAudio, { ...listed, teamIds: String(teamIds), type })).total

  const stat = await manager(cockpit.visitStatistic, request)
  const { visit, saleMajor, audio, audioException: { invalidAudio, shortAudio, manyAudio } } = await manager(cockpit.audioStat, request)
  const figures: Record<number, [card: number, list: number | string | undefined]> = {
    1: [stat.visitStat.current, await visits(1)],
    2: [stat.firstVisitStat.current, await visits(2)],
    3: [stat.secondVisitStat.current, await visits(3)],
    4: [stat.repeatVisitStat.current, await visits(4)],
    5: [stat.specialVisitStat.current, await visits(5)],
    6: [stat.visitCusStat.current, (await manager(customerRecord, listed)).total],
    7: [visit.visitTotal, await visits(7)],
    8: [saleMajor.onlyMajor, await visits(8)],
    9: [audio.audioTotal, await recordings('9')],
    10: [invalidAudio + shortAudio + manyAudio, await recordings('10')],
    11: [saleMajor.hasSupport, await visits(11)],
  }
  expect(stat.visitStat.current).toBeGreaterThan(0)
  for (const [type, [card, list]] of Object.entries(figures)) {
    expect({ type, card }).toEqual({ type, card: list })
    const teams = await manager(cockpit.boardTeam, { ...request, type })
    const people = await Promise.all(teams.map(({ teamId }) => manager(cockpit.boardUser, { ...request, type, teamId })))
    const perTeam = teams.map(({ statisticData }) => statisticData)
    expect({ type, total: sum(perTeam) }).toEqual({ type, total: card })
    const perPerson = people.map(({ userdataList }) => userdataList.map(({ statisticData }) => statisticData))
    if (type !== '6')
      expect(perPerson.map(sum)).toEqual(perTeam)
  }

  const { speechRank: [word] } = await manager(cockpit.speechRank, request)
  expect((await manager(customerRecord, { ...listed, speechId: word!.speechId })).total).toBe(word!.score)
})

it('shows the same figures as the analytics home page', async () => {
  const period = periodOf(30)
  const { visitStat, firstVisitStat } = await manager(cockpit.visitStatistic, { ...period, teamIds: [] })
  const { visitNumberDTO } = await manager(dataVisit, statQuery(period, { dimension: 'visit_times' }))
  const { totalVisit, totalVisitMoM, firstVisit } = visitNumberDTO
  expect([visitStat.current, visitStat.ringRate, firstVisitStat.current]).toEqual([totalVisit, totalVisitMoM, firstVisit])
  const model = { modelId: '801', modelCategory: '1', versionNo: '3' }
  const { execRate } = await manager(cockpit.saleModelStatByEstate, { ...period, teamIds: [], ...model })
  const { rate } = await manager(cardStat, { ...statQuery(period, { dimension: 'visit', showDimension: 'all' }), modelId: '801' })
  expect(execRate).toBe(rate)
})

it('hides the cockpit and all its figures from consultants', async () => {
  const rights = (await consultant(permission)).data
  expect(rights.filter(right => ['*', 'app:av:dashboard'].includes(right))).toEqual([])
  const request = { ...periodOf(7), modelId: '801', page: 1, size: 1 }
  for (const endpoint of [...Object.values(cockpit) as Endpoint[], customerRecord])
    await expect(consultant(endpoint, request), endpoint.path).rejects.toMatchObject({ msg: '没有权限' })
})
