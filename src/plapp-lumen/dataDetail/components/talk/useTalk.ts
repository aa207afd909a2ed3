import type { TalkKind } from './kind'
import type { CardConfig, Model, Person } from '@/api/analytics'
import type { DimensionRate, OfModel, SpeechRate } from '@/api/analyticsDetail'
import type { RadarAxis } from '@/components/chart/radar'
import { computed, ref, shallowRef, watch } from 'vue'
import { pinModelList } from '@/api/analytics'
import { useLatest } from '@/components/list/useLatest'
import { openPromptEditor } from '@/components/rules/promptEditor'
import { useQuery } from '@/kit/pages'
import { getConfigStorage } from '@/pl-base/utils/analytics'
import { visitStages } from '@/utils/labels/analytics'
import { percentText } from '../../../components/figure'
import { modelOf } from '../../../components/models'
import { useAnalyticsScope } from '../../../components/scope'

type Dimension = Pick<DimensionRate, 'dimensionId' | 'dimensionName'>
type Speech = Pick<SpeechRate, 'speechId' | 'speechName'>
export interface TeamRate { teamId: string, teamName: string, rate: number | null }

const axisOf = (name: string, rate: number | null): RadarAxis => ({ name, max: 100, subName: percentText(rate) })

/** Leads from a model to its dimensions, to the talk points of one dimension, and to the words of one talk point. */
export function useTalk({ modelCategory, requests, rate, scopes }: TalkKind) {
  const scope = useAnalyticsScope({ passing: true })
  const config: CardConfig = { dimension: 'visit', ...getConfigStorage() }
  const pageQuery = useQuery<{ modelId: string }>()

  /** The part of the talk that is on the screen. */
  const part = ref(scopes && (scopes.find(({ key }) => key === config.showDimension) ?? scopes[0]!).key)
  const model = shallowRef<Model>()
  const visitType = ref('all')
  const team = shallowRef<TeamRate>()
  const person = shallowRef<Person>()
  const dimension = shallowRef<Dimension>()
  const speech = shallowRef<Speech>()

  const overall = config.dimension === 'visit' ? rate.titleVisit : rate.titleCustomer
  const titleOf = (type: string) => type === 'all' ? overall : visitStages[type] ?? ''

  const query = () => ({ ...scope.query.value, config: JSON.stringify(config) })
  const getModelQuery = (): OfModel => ({ modelId: model.value!.modelId, showDimension: part.value })
  const getTalkQuery = () => ({
    ...query(),
    ...getModelQuery(),
    modelName: model.value!.modelName,
    visitType: visitType.value,
    teamId: team.value?.teamId ?? '',
    teamObj: team.value ?? {},
    userId: person.value?.userId ?? '',
    userName: person.value?.userName ?? '',
    dimensionId: dimension.value?.dimensionId ?? '',
    dimensionName: dimension.value?.dimensionName ?? '',
    speechId: speech.value?.speechId ?? '',
    speechName: speech.value?.speechName ?? '',
  })

  const models = useLatest(async () => await pinModelList({ ...query(), modelCategory, showDimension: part.value }) ?? [])
  const types = useLatest(async () => await requests.types({ ...query(), ...getModelQuery() }) ?? [])
  const teams = useLatest(async () => await requests.teams({ ...query(), ...getModelQuery(), visitType: visitType.value }) ?? [])
  const people = useLatest(async () => await requests.people(getTalkQuery()) ?? [])

  /** The chosen stage is drawn last, over the other stages. */
  async function dimensionRadar() {
    const chosen = visitType.value
    const stages = await requests.dimensions(getTalkQuery()) ?? []
    const rates = stages.map(({ visitType, dimensionList }) => ({ visitType, list: dimensionList ?? [] }))
    const axes = rates.find(({ visitType }) => visitType === chosen)?.list ?? []
    const chosenLast = [...rates].sort((a, b) => Number(a.visitType === chosen) - Number(b.visitType === chosen))
    const series = chosenLast.map(({ visitType, list }) => ({
      name: visitType === 'all' ? rate.title : titleOf(visitType),
      value: axes.map((_, at) => list[at]?.rate ?? 0),
    }))
    return { series, axes: axes.map(axis => axisOf(axis.dimensionName, axis.rate)), open: (at: number) => openDimension(axes[at]!) }
  }
  async function speechRadar() {
    const speeches = await requests.speeches(getTalkQuery()) ?? []
    return {
      series: [{ name: rate.title, value: speeches.map(({ rate }) => rate ?? 0) }],
      axes: speeches.map(point => axisOf(point.speechName, point.rate)),
      open: (at: number) => openSpeech(speeches[at]!),
    }
  }
  const radar = useLatest(async () => {
    const path = [titleOf(visitType.value), team.value?.teamName, dimension.value?.dimensionName, speech.value?.speechName]
    const title = path.filter(Boolean).join('/ ')
    return { title, ...await (dimension.value ? speechRadar() : dimensionRadar()) }
  })

  const loadDetails = () => Promise.all([radar.load(), people.load()])
  function leaveDimension(): void {
    dimension.value = speech.value = person.value = undefined
  }

  async function start(): Promise<void> {
    for (const request of [types, teams, radar, people])
      request.data.value = undefined
    visitType.value = 'all'
    team.value = undefined
    leaveDimension()
    const offered = await models.load()
    if (!offered)
      return
    model.value = modelOf(offered, model.value?.modelId ?? pageQuery.modelId)
    if (model.value)
      await Promise.all([types.load(), teams.load(), loadDetails()])
  }
  start()
  watch(scope.period, start)

  function openDimension(newDimension: Dimension): void {
    dimension.value = newDimension
    loadDetails()
  }
  function openSpeech(newSpeech: Speech): void {
    speech.value = newSpeech
    loadDetails()
    openPromptEditor(newSpeech.speechId)
  }

  return {
    scope,
    part,
    models,
    model,
    types,
    teams,
    people,
    radar,
    visitType,
    team,
    person,
    isInDimension: computed(() => Boolean(dimension.value)),
    titleOf,
    start,
    loadDetails,
    choosePart(key: string) {
      part.value = key
      start()
    },
    chooseModel(newModel: Model) {
      model.value = newModel
      start()
    },
    chooseType(type: string) {
      visitType.value = type
      team.value = undefined
      leaveDimension()
      teams.load()
      loadDetails()
    },
    chooseTeam(newTeam: TeamRate) {
      team.value = newTeam
      leaveDimension()
      loadDetails()
    },
    /** A second tap on the same consultant shows the talk of all again. */
    choosePerson(newPerson: Person) {
      person.value = person.value?.userId === newPerson.userId ? undefined : newPerson
      radar.load()
    },
    goBack() {
      if (speech.value)
        speech.value = person.value = undefined
      else
        leaveDimension()
      loadDetails()
    },
  }
}
