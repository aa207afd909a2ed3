import type { Band, VisitFigures } from '@/api/analytics'
import type { Counted, OfLevel } from '@/api/analyticsDetail'

/** Used by the cards and by the pages behind them. */

/** Without an end, the band is open. Without a start, it begins at 0. */
export function bandTitle({ start, end }: Band): string {
  const from = Number(start) || 0
  return Number(end) ? `${from}-${end}分钟` : `${from}分钟以上`
}

export const intentTile = ({ intentLevel = '', count, rate }: Counted & OfLevel) => ({ key: intentLevel, label: `意向${intentLevel}`, value: count, share: rate })

const fields: { key: string, field: keyof VisitFigures['visitNumberDTO'] }[] = [
  { key: 'first', field: 'firstVisit' },
  { key: 'second', field: 'secondVisit' },
  { key: 'third_more', field: 'manyVisit' },
  { key: 'special', field: 'specialVisit' },
]
export function visitTiles(visitTypes: string[] = [], dimension?: string) {
  const chosen = fields.filter(({ key }) => visitTypes.includes(key))
  // When customers are counted, special visits have no tile.
  return dimension === 'customer_num' ? chosen.filter(({ key }) => key !== 'special') : chosen
}
