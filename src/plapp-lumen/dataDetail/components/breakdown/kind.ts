import type { Figure } from '../../../components/figure'
import type { Recordings } from '../openLists'
import type { Tile } from '../tiles/FigureTile.vue'
import type { CardConfig, Person, StatQuery } from '@/api/analytics'
import type { OfTeam, Period, Series, SeriesQuery, Team } from '@/api/analyticsDetail'
import type { Condition } from '@/utils/conditions'

export type TeamTiles = Team & { tiles: Tile[] }

/** Some answers contain the figures of several tiles. When the user chooses another one of these tiles, nothing is requested. */
export type PeriodFigures = Period & { figures: Record<string, Figure> }
export type Ranking = Record<string, (Person & Figure)[]>

/** Where a tap on a figure leads: to customers who meet conditions, to recordings, or to assessments. */
export type Target = { customers: Condition[] } | { recordings: Recordings } | { assessments: true }

interface Option { key: string, label: string }

/** A page that splits the figures of a card by team, period and consultant. `Asked` is what a tile adds to the requests. */
export interface BreakdownKind<Asked extends object = any> {
  title: string
  /** Used if the page is opened without its card. */
  settings: CardConfig
  /** Modes of counting, and orders of the consultants; each is a `dimension` of the settings. */
  modes?: Option[]
  orders?: Option[]
  /** Returns why a mode shows nothing with these settings. */
  refuse?: (mode: string, config: CardConfig) => string | undefined
  /** The figures of the project. `mainTile` is shown above the others, and is chosen first if it has a key. */
  figures: (query: StatQuery, config: CardConfig) => Promise<{ mainTile?: Tile | Omit<Tile, 'key'>, tiles: Tile[] }>
  toParams: (key: string) => Asked
  /** Settings that name the chosen tile. */
  toSettings?: (key: string) => CardConfig
  /** A team has tiles of its own under its name, whatever is chosen above. */
  isGroupedByTeam?: true
  teams: (query: StatQuery & Asked, key: string, config: CardConfig) => Promise<TeamTiles[]>
  periods: (query: StatQuery & Asked & SeriesQuery, key: string) => Promise<Series<PeriodFigures>>
  people: (query: StatQuery & Asked & OfTeam, key: string) => Promise<Ranking>
  /** The heading above the columns. */
  heading: (key: string, team?: Team) => string
  /** The texts in a consultant's row. The last one is the figure. */
  toRowTexts: (key: string, figure: Figure) => string[]
  /** Where a tap on the figure leads. If it leads nowhere, this is a text that tells the user why. */
  getTarget?: (key: string, config: CardConfig) => Target | string | undefined
}

export const breakdown = <Asked extends object>(kind: BreakdownKind<Asked>): BreakdownKind => kind

/** Servers leave out empty lists. */
export const rowsOf = <Row>(rows?: Row[] | null) => rows ?? []

/** Each team with one tile: the chosen figure under its name. */
export function teamsBy<Row extends Team>(teams: Row[] | null | undefined, key: string, figureOf: (team: Row) => Figure): TeamTiles[] {
  return rowsOf(teams).map(team => ({ ...team, tiles: [{ key, label: team.teamName, ...figureOf(team) }] }))
}

/** The consultants with the chosen figure. */
export function peopleBy<Row extends Person>(people: Row[] | null | undefined, key: string, figureOf: (person: Row) => Figure): Ranking {
  return { [key]: rowsOf(people).map(person => ({ ...person, ...figureOf(person) })) }
}

export function seriesOf<Item>(series: Series<Item> | null, figures: (item: Item) => Record<string, Figure>): Series<PeriodFigures> {
  const content = rowsOf(series?.content).map(({ startTime, endTime, ...item }) => ({
    startTime,
    endTime,
    figures: figures(item as unknown as Item),
  }))
  return { hasMore: false, offset: 0, ...series, content }
}
