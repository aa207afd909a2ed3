import type { Room } from './chat'
import type { CallIn, CallName, CallOut } from '@/api/chat'
import { newId, refuse } from '../core/http'
import { accIdOf, areColleagues, profileOf } from './accounts'
import { createRoom, dissolve, groupProfile, newMark, roomOf, rooms } from './chat'
import { post } from './lines'

/** What the server answers to each call of an account that has signed in. */
export type ChatAnswers<Name extends CallName> = { [Each in Name]: (input: CallIn<Each>, me: string) => CallOut<Each> }

const groupOf = (me: string, groupID: string) => roomOf(me, `GROUP${groupID}`)
const named = (userIDs: string[]) => userIDs.map(userID => ({ userID, nick: profileOf(userID)!.nick }))

function ownGroup(me: string, groupID: string): Room {
  const room = groupOf(me, groupID)
  return room.group!.owner === me ? room : refuse('只有群主可以操作')
}

function join(me: string, room: Room, userIDs: string[]): string[] {
  const joining = userIDs.filter(userID => areColleagues(me, userID) && !room.members.has(userID))
  joining.forEach(userID => room.members.set(userID, newMark()))
  return joining
}

function leave(room: Room, me: string): void {
  room.members.delete(me)
  const [next] = room.members.keys()
  if (!next)
    return dissolve(room)
  if (room.group!.owner === me)
    room.group!.owner = next
  post(room, me, { type: 'GroupTipElem', payload: { operationType: 2 } })
}

/** Whoever has ended their account is in no group any more. */
export function leaveGroups(personId: string): void {
  const me = accIdOf(personId)
  rooms.forEach(room => room.group && room.members.has(me) && leave(room, me))
}

export const groupAnswers: ChatAnswers<Extract<CallName, `${string}Group${string}`>> = {
  createGroup({ memberList, ...settings }, me) {
    const room = createRoom([me], { ...settings, groupID: newId(), owner: me })
    join(me, room, memberList.map(({ userID }) => userID))
    const content = `${profileOf(me)!.nick} 创建群聊`
    post(room, me, { type: 'CustomElem', payload: { data: JSON.stringify({ businessID: 'group_create', content }) } }, { messageForShow: content })
    return { group: groupProfile(me, room) }
  },

  updateGroupProfile({ groupID, ...settings }, me) {
    const room = ownGroup(me, groupID)
    Object.assign(room.group!, settings)
    post(room, me, { type: 'GroupTipElem', payload: { operationType: 6, newGroupProfile: { groupName: settings.name } } })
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
    const joined = join(me, room, userIDList)
    if (joined.length)
      post(room, me, { type: 'GroupTipElem', payload: { operationType: 1, memberList: named(joined) } })
    return null
  },

  deleteGroupMember({ groupID, userIDList }, me) {
    const room = ownGroup(me, groupID)
    const leaving = userIDList.filter(userID => userID !== me && room.members.delete(userID))
    if (leaving.length)
      post(room, me, { type: 'GroupTipElem', payload: { operationType: 3, memberList: named(leaving) } })
    return null
  },

  quitGroup({ groupID }, me) {
    leave(groupOf(me, groupID), me)
    return null
  },

  dismissGroup({ groupID }, me) {
    const room = ownGroup(me, groupID)
    post(room, me, { type: 'GroupSystemNoticeElem', payload: {} }, { messageForShow: '群聊已解散' })
    dissolve(room)
    return null
  },
}
