import type { Tile } from '../tiles/FigureTile.vue'
import type { BreakdownKind } from './kind'
import type { CardConfig, StatQuery } from '@/api/analytics'
import type { Team } from '@/api/analyticsDetail'
import { computed, ref, shallowRef, watch } from 'vue'
import { useLatest } from '@/components/list/useLatest'
import { toast } from '@/kit/feedback'
import { getConfigStorage } from '@/pl-base/utils/analytics'
import { useAnalyticsScope } from '../../../components/scope'
import { usePeriods } from './usePeriods'

/** What the user has chosen on the page, and the figures for this choice. */
export function useBreakdown(kind: BreakdownKind) {
  const scope = useAnalyticsScope({ passing: true })
  const config = shallowRef<CardConfig>({ ...kind.settings, ...getConfigStorage() })
  const key = ref('')
  const team = shallowRef<Team>()

  const query = (chosen?: CardConfig): StatQuery => ({ ...scope.query.value, config: JSON.stringify({ ...config.value, ...chosen }) })
  const getTileQuery = () => ({ ...query(kind.toSettings?.(key.value)), ...kind.toParams(key.value) })
  /** The query for the periods and the consultants behind the chosen tile. */
  const getDetailsQuery = () => ({ ...getTileQuery(), teamId: team.value?.teamId ?? '' })

  const figures = useLatest(() => kind.figures(query(), config.value))
  const teams = useLatest(() => kind.teams(getTileQuery(), key.value, config.value))
  const periods = usePeriods(page => kind.periods({ ...getDetailsQuery(), ...page }, key.value))
  const people = useLatest(() => kind.people(getDetailsQuery(), key.value))

  const loadDetails = () => Promise.all([periods.start(), people.reset()])

  /** Begins with the first figure of the whole project. */
  async function start(): Promise<void> {
    for (const part of [figures, teams, periods, people])
      part.data.value = undefined
    team.value = undefined
    const newFigures = await figures.load()
    if (!newFigures)
      return
    const first = newFigures.mainTile && 'key' in newFigures.mainTile ? newFigures.mainTile : newFigures.tiles[0]
    key.value = first?.key ?? ''
    if (first)
      await Promise.all([teams.load(), loadDetails()])
  }

  function choose(tile: Tile, ofTeam?: Team): void {
    const needsDetails = ofTeam?.teamId !== team.value?.teamId || !people.data.value?.[tile.key]
    const isNew = tile.key !== key.value
    key.value = tile.key
    team.value = ofTeam
    if (isNew && !kind.isGroupedByTeam)
      teams.load()
    if (needsDetails)
      loadDetails()
  }

  function findOption(options: BreakdownKind['modes'] = []) {
    const open = options.filter(({ key }) => !kind.refuse?.(key, config.value))
    return open.find(({ key }) => key === config.value.dimension) ?? open[0]
  }
  const mode = computed(() => findOption(kind.modes)?.key)
  const order = computed(() => findOption(kind.orders)?.key)
  const setDimension = (dimension?: string) => config.value = { ...config.value, dimension }

  function chooseMode(id: string): void {
    const problem = kind.refuse?.(id, config.value)
    if (problem)
      return toast(problem)
    setDimension(id)
    start()
  }

  function chooseOrder(id: string): void {
    setDimension(id)
    people.load()
  }

  setDimension(mode.value ?? order.value ?? config.value.dimension)
  start()
  watch(scope.period, () => {
    if (kind.orders)
      setDimension(kind.orders[0]!.key)
    start()
  })

  return { scope, config, key, team, figures, teams, periods, people, mode, order, start, loadDetails, choose, chooseMode, chooseOrder }
}
