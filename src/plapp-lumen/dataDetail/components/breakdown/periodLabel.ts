const date = (moment: string) => moment.slice(5, 10).split('-').map(Number).join('/')
const fullDate = (moment: string) => moment.slice(0, 10).replaceAll('-', '/')

const labels: Record<string, (first: string, last: string) => string> = {
  day: date,
  week: (first, last) => `${date(first)}-${date(last)}`,
  month: first => first.slice(0, 7).replace('-', '/'),
  year: first => `${first.slice(0, 4)}年`,
  total: (first, last) => `${fullDate(first)}-${fullDate(last)}`,
}

/** The label of a period under its column. */
export const periodLabel = (dateType: string, first = '', last = first) => (first && labels[dateType]?.(first, last)) ?? ''
