const two = (value: number) => String(value).padStart(2, '0')

/** "48.20 秒", or from one minute on "01分钟24秒". An unknown time is shown as "00分钟00秒". */
export function formatTalkTime(ms?: number | null): string {
  const seconds = Math.floor((ms ?? 0) / 1000)
  return ms != null && ms < 60000 ? `${(ms / 1000).toFixed(2)} 秒` : `${two(Math.floor(seconds / 60))}分钟${two(seconds % 60)}秒`
}
