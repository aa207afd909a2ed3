import type { Band, VisitFigures } from '@/api/analytics'

/** What cards and the pages behind them show alike. */

/** Ends without a number are open. */
export const bandTitle = ({ start, end }: Band) => Number(end) ? `${Number(start) || 0}-${end}分钟` : `${Number(start) || 0}分钟以上`

const fields: { key: string, field: keyof VisitFigures['visitNumberDTO'] }[] = [
  { key: 'first', field: 'firstVisit' },
  { key: 'second', field: 'secondVisit' },
  { key: 'third_more', field: 'manyVisit' },
  { key: 'special', field: 'specialVisit' },
]
export function visitTiles(visitTypes: string[] = [], dimension?: string) {
  const chosen = fields.filter(({ key }) => visitTypes.includes(key))
  // Customers who only came for other reasons are not counted among them.
  return dimension === 'customer_num' ? chosen.filter(({ key }) => key !== 'special') : chosen
}
