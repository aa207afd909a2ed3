export async function connect(): Promise<boolean> {
  return false
}
export async function destroy(): Promise<void> {}
export async function getTotalUnreadMessageCount(): Promise<number> {
  return 0
}
