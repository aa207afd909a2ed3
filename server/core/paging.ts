import type { PageOf } from '@/api/page'

/** GET parameters arrive as text. */
export const parsePaging = ({ page, size }: { page: string, size: string }) => ({ page: Number(page), size: Number(size) })

/** One page of the rows, with the totals of the whole list. */
export function pageOf<T, Row = T>(
  rows: T[],
  { page, size }: { page: number, size: number },
  show: (row: T) => Row = row => row as unknown as Row,
): PageOf<Row> {
  return {
    content: rows.slice((page - 1) * size, page * size).map(show),
    totalPages: Math.ceil(rows.length / size),
    total: rows.length,
  }
}
