import type { Me } from '../../account/sessions'
import type { CardCode, CockpitCard } from '@/api/cockpit'
import { audioStat, cardAll, cardAvaliable, cardSwitch, transformStat, visitStatistic } from '@/api/cockpit'
import { toTime } from '@/utils/date'
import { addDays, toDay } from '@/utils/day'
import { percent, visitNumbers } from '../../analytics/measures'
import { refuse } from '../../core/refusal'
import { tenantCopyId } from '../../models/modelOutline'
import { isAbnormal, isShort } from '../../recordings/recordings'
import { visitsWithRecording } from '../../visits/visitAccess'
import { isCounted } from '../../visits/visitFacts'
import { isRecorded, visits } from '../../visits/visits'
import { isHidden, setCardVisible } from '../cards'
import { answerCockpit, changeOf, cockpitFigures, cockpitRecordings } from '../cockpit'

type Card = [code: CardCode, name: string, rank: number, modelId?: string, modelCategory?: string]

/** The phone shows both columns as one list by rank. Of two cards with the same rank, the left one comes first. */
const columns: Record<'leftCards' | 'rightCards', Card[]> = {
  leftCards: [
    ['visit', '到访数据', 1],
    ['highIntent', '高意向客户', 2],
    ['saleCard', '案场标准接待', 3, '801', '1'],
    ['sceneCard', '首访标准动线', 4, '7101', '1'],
    ['riskCard', '风险预警', 5],
    ['portraitCard', '客户关注点', 6],
    ['tagCard', '客户标签', 7],
    ['essayContribute', '范文贡献', 8],
  ],
  rightCards: [
    ['audio', '录音数据', 1],
    ['transform', '到访转化', 2],
    ['demandCard', '客户需求挖掘', 3, '802', '2'],
    ['serveDur', '接待时长', 4],
    ['riskCard', '夸大承诺', 5, '905', '3'],
    ['portraitCard', '购房动机', 6, '8201', '2'],
    ['tagCard', '关注重点', 7, '8401', '4'],
    ['essayLearn', '范文学习', 8],
  ],
}

function cardsOf(side: keyof typeof columns, { tenantId, estateId }: Me) {
  return columns[side].map(([cardCode, cardName, rank, modelId, modelCategory], at) => ({
    cardId: `${side}-${at}`,
    cardCode,
    cardName,
    rank,
    hasShow: !isHidden(estateId, `${side}-${at}`),
    // A route has the same id in all companies; a model has a different id in each.
    ...modelId && { modelId: cardCode === 'sceneCard' ? modelId : tenantCopyId(tenantId, modelId), modelCategory },
  }))
}
const allCards = (me: Me) => [...cardsOf('leftCards', me), ...cardsOf('rightCards', me)]

answerCockpit(cardAvaliable, (_, me) => {
  const shownOf = (side: keyof typeof columns): CockpitCard[] => cardsOf(side, me).flatMap(({ hasShow, ...card }) => hasShow ? [card] : [])
  return { leftCards: shownOf('leftCards'), rightCards: shownOf('rightCards') }
})
answerCockpit(cardAll, (_, me) => allCards(me))
answerCockpit(cardSwitch, ({ cardId, hasShow }, me) => {
  if (!allCards(me).some(card => card.cardId === cardId))
    refuse('该卡片不存在')
  setCardVisible(me.estateId, cardId, Boolean(hasShow))
  return null
})

answerCockpit(visitStatistic, (query, me) => {
  const change = (key: keyof ReturnType<typeof visitNumbers>, dimension = 'visit_times') =>
    changeOf(query, periodQuery => visitNumbers(cockpitFigures(periodQuery, me), dimension)[key])
  return {
    visitStat: change('totalVisit'),
    firstVisitStat: change('firstVisit'),
    secondVisitStat: change('secondVisit'),
    repeatVisitStat: change('manyVisit'),
    specialVisitStat: change('specialVisit'),
    visitCusStat: change('totalVisit', 'customer_num'),
  }
})

answerCockpit(audioStat, (query, me) => {
  const { visits: countedVisits } = cockpitFigures(query, me)
  const recorded = countedVisits.filter(isRecorded).length
  const recordings = cockpitRecordings(query, me)
  const bound = recordings.filter(({ id }) => visitsWithRecording(id).length).length
  const abnormal = recordings.filter(isAbnormal)
  const [invalid, short] = [abnormal.filter(({ hasValid }) => !hasValid), abnormal.filter(isShort)]
  const both = invalid.filter(isShort).length
  return {
    visit: {
      visitTotal: countedVisits.length,
      audioTotal: recorded,
      unAudioVisitTotal: countedVisits.length - recorded,
      audioRate: percent(recorded, countedVisits.length),
    },
    saleMajor: {
      onlyMajor: countedVisits.filter(visit => isCounted(visit, 8)).length,
      hasSupport: countedVisits.filter(visit => isCounted(visit, 11)).length,
    },
    audio: {
      audioTotal: recordings.length,
      bindAudio: bound,
      unBindAudio: recordings.length - bound,
      bindAudioRate: percent(bound, recordings.length),
    },
    audioException: {
      invalidAudio: invalid.length - both,
      shortAudio: short.length - both,
      manyAudio: both,
      exceptionRate: percent(abnormal.length, recordings.length),
    },
  }
})

// ── From one visit to the next ──────────────────────────────────────────────

/** The visit from which each step starts: 1 for the step from the first to the second visit. */
const stages: Record<string, number> = { first_second: 1, second_third: 2, third_four: 3, four_any: 4 }
/** For each choice of time, the number of points on the curve, and the number of days that a point covers. The last point ends today. */
const curves: Record<string, [count: number, days: number]> = {
  one_week: [7, 1],
  one_month: [30, 1],
  three_month: [13, 7],
  one_year: [12, 30],
}

/** For each point of the curve: how many customers came for their next visit in these days, out of all who could have come. */
answerCockpit(transformStat, ({ visitType, timeType, teamIds }, me) => {
  const [count, days] = curves[timeType] ?? curves.one_week!
  const stage = stages[visitType] ?? 1
  const atStage = cockpitFigures({ teamIds }, me).visits.filter(({ order }) => order === stage)
  const came = atStage.map(({ customerId, startTime }) => ({
    startTime,
    next: visits.find(visit => visit.customerId === customerId && visit.order === stage + 1)?.startTime ?? Infinity,
  }))
  return Array.from({ length: count }, (_, at) => {
    const last = addDays(toDay(), -days * (count - 1 - at))
    const [from, to] = [toTime(addDays(last, 1 - days)), toTime(addDays(last, 1))]
    const expected = came.filter(({ startTime, next }) => startTime < to && next >= from)
    const again = expected.filter(({ next }) => next < to).length
    return { field: last.slice(5), cusValue: again, transformValue: percent(again, expected.length) }
  })
})
