import type { CardKind, Setting } from './kind'
import type { MeasureView } from './PeopleBody.vue'
import type { Measure, Rate } from '@/api/analytics'
import { dataJobPerformance, workQualityStat, workQualityuserStat } from '@/api/analytics'
import { rankOrders } from '@/utils/labels/analytics'
import { cardKind, chosenOf, limitOf, limits, multipleChoice, NO_DATA_CHOSEN, singleChoice, toDetailPage } from './kind'
import PeopleBody from './PeopleBody.vue'

const orders: Setting = { key: 'dimension', section: '优先展示维度', kind: 'one', options: rankOrders }
type AnswerOf<Request extends (...input: any[]) => Promise<unknown>> = Awaited<ReturnType<Request>>
type JobPerformance = AnswerOf<typeof dataJobPerformance>
type Quality = AnswerOf<typeof workQualityStat> & AnswerOf<typeof workQualityuserStat>
const unmeasured = { rate: null, statisticData: null, variance: 0 }

function inPercent(key: string, label: string, { rate, variance }: Rate, people: JobPerformance['userAudioRates']): MeasureView {
  return {
    key,
    label,
    value: rate,
    unit: '%',
    variance,
    people: people.map(person => ({ ...person, value: person.rate })),
  }
}
function measured(key: string, label: string, { statisticData }: Measure, people: Quality['serviceScoreList']): MeasureView {
  return {
    key,
    label,
    value: statisticData,
    people: people.map(person => ({ ...person, value: person.statisticData })),
  }
}

const bones: CardKind['bones'] = config => [[32], [60], ...Array.from({ length: limitOf(config) }, () => [44] as [number]), [36]]

export const peopleCards: Record<string, CardKind> = {
  work_performance: cardKind({
    pills: 'dimension',
    settings: [orders, multipleChoice('indicators', '展示数据', [['audio', '录音覆盖率'], ['dizev', '盘客完善率']], NO_DATA_CHOSEN), limits],
    empty: { audioRate: unmeasured, dizevRate: unmeasured, userAudioRates: [], userDizevRates: [] } as JobPerformance,
    load: dataJobPerformance,
    bones,
    body: PeopleBody,
    view: ({ audioRate, dizevRate, userAudioRates, userDizevRates }, config) => ({
      measures: chosenOf([
        inPercent('audio', '录音覆盖率', audioRate, userAudioRates),
        inPercent('dizev', '盘客完善率', dizevRate, userDizevRates),
      ], config.indicators),
      limit: limitOf(config),
    }),
    target: toDetailPage('displayData'),
  }),

  work_quality: cardKind({
    pills: 'dimension',
    settings: [
      orders,
      singleChoice('statDimension', '数据统计维度', [['visit', '来访单'], ['customer', '客户']]),
      multipleChoice('indicators', '展示数据', [['service_score', '服务分'], ['visit_timer', '均接待时长']], NO_DATA_CHOSEN),
      limits,
    ],
    empty: { serviceScore: unmeasured, visitTimer: unmeasured, serviceScoreList: [], visitTimerList: [] } as Quality,
    load: async (query) => {
      const [figures, people] = await Promise.all([workQualityStat(query), workQualityuserStat(query)])
      return { ...figures, ...people }
    },
    bones,
    body: PeopleBody,
    view: ({ serviceScore, visitTimer, serviceScoreList, visitTimerList }, config) => ({
      measures: chosenOf([
        { ...measured('service_score', '服务分', serviceScore, serviceScoreList), variance: serviceScore.variance },
        { ...measured('visit_timer', '均接待时长', visitTimer, visitTimerList), benchmark: `${visitTimer.variance}分钟` },
      ], config.indicators),
      limit: limitOf(config),
    }),
    target: toDetailPage('qualityData'),
  }),
}
