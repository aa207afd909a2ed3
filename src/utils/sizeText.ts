/** "0B", "512B", "1.00KB", "2.50MB". */
export function sizeText(bytes: number): string {
  const units = ['B', 'KB', 'MB', 'GB']
  let step = 0
  while (bytes >= 1024 && step < units.length - 1) {
    bytes /= 1024
    step++
  }
  return (step ? bytes.toFixed(2) : bytes) + units[step]!
}
