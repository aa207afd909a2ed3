import type { CallIn, CallOut, GroupSettings } from '@/api/chat'
import type { Envelope } from '@/api/endpoint'
import { succeeded } from '@/api/endpoint'
import { call } from './client'

const missing: Envelope<any> = { code: '-9', msg: 'groupID is required', data: {} }

const settings: GroupSettings = {
  name: '',
  avatar: '',
  introduction: '',
  notification: '',
  muteAllMembers: false,
  joinOption: 'FreeAccess',
  inviteOption: 'FreeAccess',
}

const PAGE = 100

type GroupCall = 'updateGroupProfile' | 'getGroupProfile' | 'getGroupMemberList' | 'addGroupMember' | 'deleteGroupMember' | 'dismissGroup'

function defineGroupCall<Name extends GroupCall, Defaults extends Partial<CallIn<Name>>>(name: Name, defaults = {} as Defaults) {
  type Input = Omit<CallIn<Name>, keyof Defaults> & Partial<CallIn<Name>>
  return async (input: Input): Promise<Envelope<CallOut<Name>> | undefined> =>
    input.groupID ? call(name, { ...defaults, ...input } as CallIn<Name>) : missing
}

export const createGroup = (options: Partial<CallIn<'createGroup'>>) => call('createGroup', { ...settings, name: `group_${Date.now()}`, memberList: [], ...options })
/** Settings that are not passed are reset, so pass the group's current settings, too. */
export const updateGroupProfile = defineGroupCall('updateGroupProfile', { ...settings, inviteOption: 'DisableInvite' })
export const getGroupProfile = defineGroupCall('getGroupProfile')
export const getGroupMemberList = defineGroupCall('getGroupMemberList', { count: PAGE, offset: 0 })

async function fetchMembers(offset: number, groupID: string) {
  const reply = await getGroupMemberList({ groupID, offset, count: PAGE })
  if (!reply || !succeeded(reply))
    throw reply ?? {}
  return reply.data?.memberList ?? []
}

/** Loads all members of a group. `total` is their number. A page that fails is left out. Rejects if all pages fail. */
export async function loadGroupMembers(groupID: string, total: number) {
  const offsets = Array.from({ length: Math.ceil(total / PAGE) }, (_, page) => page * PAGE)
  const pages = await Promise.allSettled(offsets.map(offset => fetchMembers(offset, groupID)))
  const failed = pages.find(page => page.status === 'rejected')
  if (failed && pages.every(({ status }) => status === 'rejected'))
    throw failed.reason
  return pages.flatMap(page => page.status === 'fulfilled' ? page.value : [])
}

export const addGroupMember = defineGroupCall('addGroupMember')
export const deleteGroupMember = defineGroupCall('deleteGroupMember')
export const quitGroup = (groupID: string) => call('quitGroup', { groupID })
export const dismissGroup = (groupID: string) => defineGroupCall('dismissGroup')({ groupID })
