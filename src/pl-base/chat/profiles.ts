import { getImInfo } from '../utils/storage'
import { call } from './client'

export const getUserProfile = ({ userIDList = [] }: { userIDList?: string[] } = {}) => call('getUserProfile', { userIDList })

export async function getMyProfile() {
  const reply = await getUserProfile({ userIDList: [getImInfo().accId ?? ''] })
  return reply && { ...reply, data: reply.data?.[0] }
}
