const date = (moment: string) => moment.slice(5, 10).split('-').map(Number).join('/')
const fullDate = (moment: string) => moment.slice(0, 10).replaceAll('-', '/')
const dates = (first: string, last: string) => `${date(first)}-${date(last)}`

const labels: Record<string, (first: string, last: string) => string> = {
  // Under 日 the user can also choose several days: each column then counts as many.
  day: (first, last) => fullDate(first) === fullDate(last) ? date(first) : dates(first, last),
  week: dates,
  month: first => first.slice(0, 7).replace('-', '/'),
  year: first => `${first.slice(0, 4)}年`,
  total: (first, last) => `${fullDate(first)}-${fullDate(last)}`,
}

/** The label of a period under its column. */
export const periodLabel = (dateType: string, first = '', last = first) => (first && labels[dateType]?.(first, last)) ?? ''
