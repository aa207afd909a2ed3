import type { CardKind } from './kind'
import type { Model, Rate, StatQuery } from '@/api/analytics'
import { cardStat, lastSyncTime, needCardStat, needLastSyncTime, pinModelList } from '@/api/analytics'
import { huashuPriorityLatitudeList, huashuShowTagList, huasziZodalist, visitStages } from '@/utils/labels/analytics'
import { modelOf } from '../models'
import { cardKind, multipleChoice } from './kind'
import RateBody from './RateBody.vue'

interface SpeechData extends Rate { models: Model[], model?: Model, lastTime: string }
const empty: SpeechData = { models: [], rate: 0, variance: 0, lastTime: '' }

/** How much of a model's talk the consultants carried out. */
function speechCard(
  modelCategory: number,
  statOf: (query: StatQuery & { modelId: string }) => Promise<Rate>,
  timeOf: () => Promise<string>,
  page: string,
  more: Partial<CardKind> = {},
) {
  return cardKind<SpeechData>({
    ...more,
    settings: [
      { key: 'dimension', section: '数据统计维度', kind: 'one', options: huasziZodalist },
      multipleChoice('visitTypes', '来访阶段', Object.entries(visitStages)),
      { key: 'label', section: '展示标签', kind: 'one', options: huashuShowTagList },
      ...more.settings ?? [],
    ],
    empty,
    load: async (query) => {
      const models = await pinModelList({ ...query, modelCategory }) ?? []
      const model = modelOf(models, JSON.parse(query.config).modelId)
      if (!model)
        return empty
      return { models, model, ...await statOf({ ...query, modelId: model.modelId }), lastTime: await timeOf() }
    },
    bones: () => [[36], [18]],
    body: RateBody,
    view: ({ models, model, rate, variance, lastTime }, { label }) => ({
      models,
      model,
      rate: rate ?? 0,
      lastTime,
      variance: label === 'variance' ? variance : undefined,
      benchmark: label === 'standard' ? `${variance}%` : undefined,
    }),
    target: ({ model }) => model && [`/plapp-lumen/dataDetail/${page}`, { ...model }],
  })
}

export const speechCards: Record<string, CardKind> = {
  sales_speech: speechCard(1, cardStat, lastSyncTime, 'saleAnalyse', {
    pills: 'showDimension',
    settings: [{ key: 'showDimension', section: '优先展示纬度', kind: 'one', options: huashuPriorityLatitudeList }],
  }),
  demand_speech: speechCard(2, needCardStat, needLastSyncTime, 'demandAnalyse'),
}
