import type { EssayChoice, ModelChoice } from '@/api/essay'

export interface Option { id: string | number | null, label: string }
export interface Menu { key: keyof EssayChoice, options: Option[] }

export const createEmptyChoice = (): EssayChoice => ({ modelId: null, dimensionId: null, speechId: null, studyStatus: null })

/** The options of each menu: a level has options only once the user has chosen on the level above. The first option is "all". */
export function menusOf(models: ModelChoice[], { modelId, dimensionId }: EssayChoice, states: Option[]): Menu[] {
  const dimensions = models.find(model => model.modelId === modelId)?.dimensionInfos ?? []
  const speeches = dimensions.find(dimension => dimension.dimensionId === dimensionId)?.speechInfos ?? []
  const menu = (key: Menu['key'], label: string, options: Option[]): Menu => ({ key, options: [{ id: null, label }, ...options] })
  return [
    menu('modelId', '全部模型', models.map(({ modelId: id, modelName: label }) => ({ id, label }))),
    menu('dimensionId', '全部维度', dimensions.map(({ dimensionId: id, dimensionName: label }) => ({ id, label }))),
    menu('speechId', '全部话术', speeches.map(({ speechId: id, speechName: label }) => ({ id, label }))),
    menu('studyStatus', '全部状态', states),
  ]
}

/** A new choice clears the levels below it. */
export function choose(choice: EssayChoice, key: keyof EssayChoice, id: Option['id']): EssayChoice {
  const below = { modelId: { dimensionId: null, speechId: null }, dimensionId: { speechId: null }, speechId: {}, studyStatus: {} }[key]
  return { ...choice, ...below, [key]: id }
}
