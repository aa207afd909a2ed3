import type { Room } from './chat'
import type { CallIn, CallName, CallOut } from '@/api/chat'
import { newId, refuse } from '../core/http'
import { accIdOf, areColleagues, profileOf } from './accounts'
import { createRoom, dissolve, groupProfile, newMemberState, roomOf, rooms } from './chat'
import { deliverMessage } from './connections'

/** What the server answers to each call of an account that has signed in. */
export type ChatAnswers<Name extends CallName> = { [Each in Name]: (input: CallIn<Each>, me: string) => CallOut<Each> }

const groupOf = (me: string, groupID: string) => roomOf(me, `GROUP${groupID}`)
const withNicknames = (userIDs: string[]) => userIDs.map(userID => ({ userID, nick: profileOf(userID)!.nick }))

function groupForOwner(me: string, groupID: string): Room {
  const room = groupOf(me, groupID)
  return room.group!.owner === me ? room : refuse('只有群主可以操作')
}

function addMembers(me: string, room: Room, userIDs: string[]): string[] {
  const joining = userIDs.filter(userID => areColleagues(me, userID) && !room.members.has(userID))
  joining.forEach(userID => room.members.set(userID, newMemberState()))
  return joining
}

function leaveGroup(room: Room, me: string): void {
  room.members.delete(me)
  const [next] = room.members.keys()
  if (!next)
    return dissolve(room)
  if (room.group!.owner === me)
    room.group!.owner = next
  deliverMessage(room, me, { type: 'GroupTipElem', payload: { operationType: 2 } })
}

/** Called when users delete their account. */
export function leaveAllGroups(personId: string): void {
  const me = accIdOf(personId)
  rooms.forEach(room => room.group && room.members.has(me) && leaveGroup(room, me))
}

export const groupAnswers: ChatAnswers<Extract<CallName, `${string}Group${string}`>> = {
  createGroup({ memberList, ...settings }, me) {
    const room = createRoom([me], { ...settings, groupID: newId(), owner: me })
    addMembers(me, room, memberList.map(({ userID }) => userID))
    const content = `${profileOf(me)!.nick} 创建群聊`
    deliverMessage(room, me, { type: 'CustomElem', payload: { data: JSON.stringify({ businessID: 'group_create', content }) } }, { messageForShow: content })
    return { group: groupProfile(me, room) }
  },

  updateGroupProfile({ groupID, ...settings }, me) {
    const room = groupForOwner(me, groupID)
    Object.assign(room.group!, settings)
    deliverMessage(room, me, { type: 'GroupTipElem', payload: { operationType: 6, newGroupProfile: { groupName: settings.name } } })
    return { group: groupProfile(me, room) }
  },

  getGroupProfile: ({ groupID }, me) => ({ group: groupProfile(me, groupOf(me, groupID)) }),

  getGroupMemberList({ groupID, count, offset }, me) {
    const { members, group } = groupOf(me, groupID)
    return {
      memberList: [...members.keys()].slice(offset, offset + count).map((userID) => {
        const { nick, avatar } = profileOf(userID)!
        return { userID, nick, avatar, role: group!.owner === userID ? 'Owner' : 'Member' }
      }),
    }
  },

  addGroupMember({ groupID, userIDList }, me) {
    const room = groupOf(me, groupID)
    const joined = addMembers(me, room, userIDList)
    if (joined.length)
      deliverMessage(room, me, { type: 'GroupTipElem', payload: { operationType: 1, memberList: withNicknames(joined) } })
    return null
  },

  deleteGroupMember({ groupID, userIDList }, me) {
    const room = groupForOwner(me, groupID)
    const leaving = userIDList.filter(userID => userID !== me && room.members.delete(userID))
    if (leaving.length)
      deliverMessage(room, me, { type: 'GroupTipElem', payload: { operationType: 3, memberList: withNicknames(leaving) } })
    return null
  },

  quitGroup({ groupID }, me) {
    leaveGroup(groupOf(me, groupID), me)
    return null
  },

  dismissGroup({ groupID }, me) {
    const room = groupForOwner(me, groupID)
    deliverMessage(room, me, { type: 'GroupSystemNoticeElem', payload: {} }, { messageForShow: '群聊已解散' })
    dissolve(room)
    return null
  },
}
