import type { Tile } from '../CardGird.vue'
import type { Learner } from '../PushItem.vue'
import type { WeakDemand } from '@/api/weekly'
import { getDemandThirdCardApi, getRevisitCardApi, getSpeechThirdCardApi } from '@/api/weekly'
import { fillMissingParts } from '@/utils/values'

/** A talk point, and the rate of each consultant. */
interface Point { speechId: string, speechName: string, rate: number, hasStudyTask?: boolean, learners: Learner[] }
interface TalkPoints { tiles: Tile[], points: Point[], count: number }

interface Variant {
  request: (report: { reportId: string }) => Promise<TalkPoints>
  titleOne: string
  titleTwo: string
  subtitle?: string
  /** 1: the lowest first. */
  sortType: 0 | 1
  label: string
}

interface Marked { speechId: string, speechName: string, ifRed: boolean }
function tile({ speechId, speechName, ifRed }: Marked, num: number): Tile {
  return {
    key: speechId,
    name: speechName,
    num,
    isPercent: true,
    unPass: ifRed,
  }
}

function withLearners({ speechInfos, ...point }: Omit<Point, 'learners'> & { speechInfos?: Learner[] }): Point {
  return { ...point, learners: fillMissingParts(speechInfos, 'user') }
}

/** For customer demands the server calls the rate of a consultant `demandRate`. */
function asPoint({ demandInfos, speechRate: rate, ...point }: NonNullable<WeakDemand['demandInfos']>[0]): Point {
  const learners = fillMissingParts(demandInfos, 'user').map(({ user, demandRate }) => ({ user, speechRate: demandRate }))
  return { ...point, rate, learners }
}

/** The three kinds of this card. The server's answers have different fields for each kind. */
export const variants: Record<'speech' | 'revisit' | 'demand', Variant> = {
  speech: {
    request: async (report) => {
      const { lowSpeechInfos = [], speechInfos = [] } = await getSpeechThirdCardApi(report) ?? {}
      return {
        tiles: lowSpeechInfos.map(point => tile(point, point.rate)),
        points: speechInfos.map(withLearners),
        count: speechInfos.length,
      }
    },
    titleOne: '执行率最低的',
    titleTwo: '个话术点为',
    sortType: 1,
    label: '话术执行率',
  },
  revisit: {
    request: async (report) => {
      const { nbSpeechInfos = [], speechInfos = [], bindAudioTwoVisitCount = 0 } = await getRevisitCardApi(report) ?? {}
      return {
        tiles: nbSpeechInfos.map(point => tile(point, point.rate)),
        points: speechInfos.map(withLearners),
        count: bindAudioTwoVisitCount,
      }
    },
    titleOne: '绑定录音复访接待',
    titleTwo: '组',
    subtitle: '在复访接待中，说到最多的话术点为',
    sortType: 0,
    label: '话术执行率',
  },
  demand: {
    request: async (report) => {
      const { lowDemandInfos = [], demandInfos = [] } = await getDemandThirdCardApi(report) ?? {}
      return {
        tiles: lowDemandInfos.map(point => tile(point, point.speechRate)),
        points: demandInfos.map(asPoint),
        count: demandInfos.length,
      }
    },
    titleOne: '首访挖需率最低的',
    titleTwo: '个问题为',
    sortType: 1,
    label: '挖需执行率',
  },
}
