/** The start time of a recording, read from its file name on the badge; "_" if the name contains none. */
export function startTimeOf(fileName: string): string {
  const stamp = fileName.split('_')[1] ?? ''
  return /^\d{14}$/.test(stamp) ? stamp.replace(/(....)(..)(..)(..)(..)(..)/, '$1-$2-$3 $4:$5:$6') : '_'
}
