import type { Band, VisitFigures } from '@/api/analytics'

/** What cards and the pages behind them show alike. */

/** Ends without a number are open. */
export const bandTitle = ({ start, end }: Band) => Number(end) ? `${Number(start)}-${end}分钟` : `${Number(start)}分钟以上`

const fields: { key: string, field: keyof VisitFigures['visitNumberDTO'] }[] = [
  { key: 'first', field: 'firstVisit' },
  { key: 'second', field: 'secondVisit' },
  { key: 'third_more', field: 'manyVisit' },
  { key: 'special', field: 'specialVisit' },
]
/** Customers who only came for other reasons are not counted among them. */
export const visitTiles = (visitTypes: string[] = [], dimension?: string) => fields.filter(({ key }) => visitTypes.includes(key) && (key !== 'special' || dimension !== 'customer_num'))
