import type { CardConfig, Person, StatQuery } from '@/api/analytics'
import type { PageOf } from '@/api/page'

export interface Tab { id: string, label: string }
export interface Order { key: string, label: string }

/** A row of the ranking. `params` names it in the request for its consultants. */
export interface Row { key: string, cells: (string | number)[], params: object }

export type RankedPerson = Person & { rate?: number | null, num?: number, hitIdList?: string[] }

/** A page that ranks what a card counts, and behind each row the consultants. `Asked` is what the choices above the list add to the requests. */
export interface RankingKind<Asked extends object = any> {
  title: string
  titles: [name: string, figure: string]
  /** Used if the page is opened without its card. */
  settings: CardConfig
  tabs?: (config: CardConfig) => Tab[] | Promise<Tab[]>
  orders?: Order[]
  toParams: (tab: string, order: string) => Asked
  /** The total of all rows. */
  total?: (query: StatQuery & Asked) => Promise<{ num: number } | null>
  rows: (query: StatQuery & Asked & { page: number, size: number }) => Promise<PageOf<Row>>
  /** Whether the first rows are marked in red. */
  isWorst: (order: string) => boolean
  people: (query: StatQuery & Asked, row: any) => Promise<RankedPerson[]>
  /** A tap on a consultant plays what they said. */
  isPlayable?: true
}

export const ranking = <Asked extends object>(kind: RankingKind<Asked>): RankingKind => kind

export function pageOfRows<Item>(page: PageOf<Item> | null, show: (item: Item) => Row): PageOf<Row> {
  return { ...page, content: (page?.content ?? []).map(show) }
}
