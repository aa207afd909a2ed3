import { fromDate, toTime } from './date'

/** Year, month, day, hour and minute. */
export const toDateParts = (time: number): number[] => fromDate(time, 'yyyy-MM-dd-hh-mm').split('-').map(Number)
export const fromDateParts = (parts: number[]) => toTime(parts.join('-'))

/**
 * The entries of each wheel in a time picker, between two times. `parts` contains the selected entry of each wheel: the
 * wanted one, else the last one before it, else the first.
 */
export function computeWheels(wanted: number[], [min, max]: [number, number], minuteStep = 1): { columns: number[][], parts: number[] } {
  const [low, high] = [toDateParts(min), toDateParts(max)]
  const parts: number[] = []
  const columns = low.map((lowest, index) => {
    const daysInMonth = new Date(parts[0]!, parts[1]!, 0).getDate()
    const from = parts.every((part, at) => part === low[at]) ? lowest : [0, 1, 1, 0, 0][index]!
    const to = parts.every((part, at) => part === high[at]) ? high[index]! : [0, 12, daysInMonth, 23, 59][index]!
    const step = index === 4 ? minuteStep : 1
    const column = Array.from({ length: Math.floor((to - from) / step) + 1 }, (_, at) => from + at * step)
    parts.push(column.filter(entry => entry <= wanted[index]!).at(-1) ?? from)
    return column
  })
  return { columns, parts }
}
