const two = (value: number) => String(value).padStart(2, '0')

interface Parts { h: number, m: number, s: number }

/** Each comment shows what 3,725,000 ms look like. Hours and minutes that are zero are left out at the start, unless the comment says otherwise. */
const styles = {
  /** 01小时02分05秒; empty for 0. */
  padded: ({ h, m, s }: Parts) => !h && !m && !s ? '' : `${h ? `${two(h)}小时` : ''}${h || m ? `${two(m)}分` : ''}${two(s)}秒`,
  /** 1小时02分05秒; minutes are always shown. */
  slot: ({ h, m, s }: Parts) => `${h ? `${h}小时` : ''}${two(m)}分${two(s)}秒`,
  /** 1小时2分5秒 */
  plain: ({ h, m, s }: Parts) => `${h ? `${h}小时` : ''}${h || m ? `${m}分` : ''}${s}秒`,
  /** 1小时2分钟5秒; zero minutes between hours and seconds are left out too. */
  minutes: ({ h, m, s }: Parts) => `${h ? `${h}小时` : ''}${m ? `${m}分钟` : ''}${s}秒`,
  /** 1小时2分; both parts are always shown. */
  hourMinute: ({ h, m }: Parts) => `${h}小时${m}分`,
  /** 01:02:05; all parts are always shown. */
  clock: ({ h, m, s }: Parts) => [h, m, s].map(two).join(':'),
}

/** Milliseconds as a text, rounded down to full seconds. After 24 hours it goes on counting hours; what cannot be read counts as 0. */
export function formatDuration(ms: number | string | null | undefined, style: keyof typeof styles): string {
  const seconds = Math.max(0, Math.floor(Number(ms) / 1000)) || 0
  return styles[style]({ h: Math.floor(seconds / 3600), m: Math.floor(seconds / 60) % 60, s: seconds % 60 })
}

/** After 24 hours it goes on counting hours. */
export function durationFormData(ms = 0, pattern = 'hh:mm:ss'): string {
  if (!ms || typeof ms !== 'number')
    return ''
  const seconds = Math.trunc(ms / 1000)
  return pattern.replace('hh', two(Math.trunc(seconds / 3600))).replace('mm', two(Math.trunc(seconds / 60) % 60)).replace('ss', two(seconds % 60))
}

/** "1小时2分5秒", "1分5秒", "5秒". */
export const msFormMin = (seconds: number | string = 0) => formatDuration(Number(seconds) * 1000, 'plain')

/** "02:05" for 125 seconds. Rounds up to full seconds, and goes on counting minutes after an hour. */
export function secondFormMin(duration: number | string = 0): string {
  const seconds = Math.ceil(Number(duration)) || 0
  return `${two(Math.floor(seconds / 60))}:${two(seconds % 60)}`
}
