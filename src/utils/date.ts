const pad = (value: number) => String(value).padStart(2, '0')

/** Fills the first occurrence of each placeholder; what else the pattern holds stays. */
function fill(pattern: string, values: Record<string, string | number>) {
  return Object.entries(values).reduce((text, [name, value]) => text.replace(name, String(value)), pattern)
}

export const DAY = 86400000

/** Milliseconds, as a text too, or a date text with any separators, meant in local time; `NaN` for what is no time. */
export function toTime(time: number | string | Date): number {
  if (typeof time !== 'string' || /^\d+$/.test(time))
    return Number(time)
  const [year = Number.NaN, month = 1, day = 1, hour = 0, minute = 0, second = 0] = (time.match(/\d+/g) ?? []).map(Number)
  return new Date(year, month - 1, day, hour, minute, second).getTime()
}

/** `yyyy`, `MM`, `dd`, `ww` (day of the week), `hh`, `mm` and `ss`, in local time; no text for what is no time. */
export function fromDate(time: number | string | Date = 0, pattern = 'yyyy-MM-dd ww hh:mm:ss'): string {
  const date = new Date(toTime(time))
  if (Number.isNaN(date.getTime()))
    return ''
  return fill(pattern, {
    yyyy: date.getFullYear(),
    MM: pad(date.getMonth() + 1),
    dd: pad(date.getDate()),
    ww: '日一二三四五六'[date.getDay()]!,
    hh: pad(date.getHours()),
    mm: pad(date.getMinutes()),
    ss: pad(date.getSeconds()),
  })
}

export const formatTime = (date = new Date()) => fromDate(date, 'yyyy-MM-dd hh:mm:ss')

export const startOfDay = (time: number | Date = Date.now()) => new Date(time).setHours(0, 0, 0, 0)
