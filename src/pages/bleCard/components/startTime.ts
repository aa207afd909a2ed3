/** When a recording began, from the name of its file on the badge; "_" when the name does not tell. */
export function startTimeOf(fileName: string): string {
  const stamp = fileName.split('_')[1] ?? ''
  return /^\d{14}$/.test(stamp) ? stamp.replace(/(....)(..)(..)(..)(..)(..)/, '$1-$2-$3 $4:$5:$6') : '_'
}
