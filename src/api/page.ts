/** One page of a list, as the servers answer it; some leave the totals out. */
export interface PageOf<T> {
  content?: T[]
  totalPages?: number | string
  total?: number | string
}
