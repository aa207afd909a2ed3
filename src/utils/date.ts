const pad = (value: number) => String(value).padStart(2, '0')

/** Replaces the first occurrence of each placeholder. The rest of the pattern stays. */
function fill(pattern: string, values: Record<string, string | number>) {
  return Object.entries(values).reduce((text, [name, value]) => text.replace(name, String(value)), pattern)
}

export const MINUTE = 60000
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR
/** Times have no time zone and are always China's, wherever the phone is. */
const CHINA_OFFSET_MS = 8 * HOUR

/** Reads milliseconds, also as text, or a date text with any separators. Returns `NaN` for anything else. */
export function toTime(time: number | string | Date): number {
  if (typeof time !== 'string' || /^\d+$/.test(time))
    return Number(time)
  const [year = Number.NaN, month = 1, day = 1, hour = 0, minute = 0, second = 0] = (time.match(/\d+/g) ?? []).map(Number)
  return Date.UTC(year, month - 1, day, hour, minute, second) - CHINA_OFFSET_MS
}

/** `yyyy`, `MM`, `dd`, `ww` (day of the week), `hh`, `mm` and `ss`. Returns an empty text if `time` is not a time. */
export function fromDate(time: number | string | Date = 0, pattern = 'yyyy-MM-dd ww hh:mm:ss'): string {
  const date = new Date(toTime(time) + CHINA_OFFSET_MS)
  if (Number.isNaN(date.getTime()))
    return ''
  return fill(pattern, {
    yyyy: date.getUTCFullYear(),
    MM: pad(date.getUTCMonth() + 1),
    dd: pad(date.getUTCDate()),
    ww: '日一二三四五六'[date.getUTCDay()]!,
    hh: pad(date.getUTCHours()),
    mm: pad(date.getUTCMinutes()),
    ss: pad(date.getUTCSeconds()),
  })
}

export const formatTime = (date = new Date()) => fromDate(date, 'yyyy-MM-dd hh:mm:ss')

export const startOfDay = (time: number | Date = Date.now()) => Math.floor((Number(time) + CHINA_OFFSET_MS) / DAY) * DAY - CHINA_OFFSET_MS
