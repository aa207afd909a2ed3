import type { AddressInfo } from 'node:net'
import type { CallIn, CallName, Conversation, Message } from '@/api/chat'
import { createServer } from 'node:http'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { WebSocket } from 'ws'
import { logoutDeregister, logoutResetSmsCode } from '@/api/account'
import { CHAT_PATH } from '@/api/chat'
import { personOf } from '../account/people'
import { closeSession, findMe, openSession } from '../account/sessions'
import { asUser } from '../core/asUser'
import { accIdOf, assistants, CHAT_APP, personIdOf } from './accounts'
import { openSocket } from './socket'

const server = createServer().on('upgrade', openSocket)
beforeAll(() => new Promise<void>(resolve => server.listen(0, resolve)))
afterAll(() => server.closeAllConnections())

const [chen, zhou, manager, shen, jiang] = ['101', '102', '104', '105', '111'].map(accIdOf) as [string, string, string, string, string]

async function connect() {
  const socket = new WebSocket(`ws://localhost:${(server.address() as AddressInfo).port}${CHAT_PATH}`)
  const frames: any[] = []
  socket.on('message', data => frames.push(JSON.parse(String(data))))
  await new Promise(resolve => socket.on('open', resolve))
  let id = 0
  async function ask<Name extends CallName>(name: Name, input: CallIn<Name>) {
    const callId = ++id
    socket.send(JSON.stringify({ id: callId, name, input }))
    await expect.poll(() => frames.some(frame => frame.id === callId)).toBe(true)
    return frames.find(frame => frame.id === callId)
  }
  const eventsNamed = (name: string) => frames.filter(frame => frame.name === name).flatMap(({ data }) => data)
  return { socket, ask, eventsNamed }
}

const newSession = (accId: string) => findMe(openSession(personOf(personIdOf(accId))!))!

async function signIn(accId: string, after?: number) {
  const client = await connect()
  const { token, chatToken } = newSession(accId)
  expect(await client.ask('login', { appKey: CHAT_APP, accId, token: chatToken, after })).toMatchObject({ code: '0' })
  return { ...client, token }
}

const text = (ID: string, conversationID: string): CallIn<'sendMessage'> => ({ ID, conversationID, cloudCustomData: '', type: 'TextElem', payload: { text: ID } })

it('refuses requests without a login, and a login with the token of another user', async () => {
  const { ask } = await connect()
  expect(await ask('getMessageList', { conversationID: 'GROUP701' })).toMatchObject({ code: '1', data: null })
  expect(await ask('login', { appKey: CHAT_APP, accId: chen, token: newSession(zhou).chatToken })).toMatchObject({ code: '1', data: null })
  expect(await ask('getMessageList', { conversationID: 'GROUP701' })).toMatchObject({ code: '1', data: null })
})

it('closes the chat connection when the user signs out', async () => {
  const { socket, token } = await signIn(jiang)
  const closed = new Promise(resolve => socket.on('close', resolve))
  closeSession(token)
  await closed
})

it('refuses access to other groups and companies, messages to assistants, and invalid messages', async () => {
  const { ask } = await signIn(jiang)
  const card = { ...text('card', `C2C${chen}`), type: 'CustomElem', payload: { data: '{"type":1}' } } as CallIn<'sendMessage'>
  const answers = [
    await ask('getMessageList', { conversationID: 'GROUP701' }),
    await ask('getGroupMemberList', { groupID: '701', count: 100, offset: 0 }),
    await ask('addGroupMember', { groupID: '701', userIDList: [jiang] }),
    await ask('sendMessage', text('hello', `C2C${assistants.reception}`)),
    await ask('sendMessage', text('hello', `C2C${zhou}`)),
    await ask('sendMessage', card),
    await ask('sendMessage', { ...text('half', `C2C${chen}`), payload: undefined } as unknown as CallIn<'sendMessage'>),
    await ask('quitGroup', { groupID: [chen, jiang].sort().join('|') }),
  ]
  expect(answers.map(({ code }) => code)).toEqual(Array.from(answers, () => '1'))
})

it('delivers missed messages after a new connection, and a message that was sent twice only once', async () => {
  const first = await signIn(zhou)
  const { at } = await first.ask('heartbeat', undefined)
  first.socket.close()
  const { ask } = await signIn(chen)
  await ask('sendMessage', text('sent twice', `C2C${zhou}`))
  await ask('sendMessage', text('sent twice', `C2C${zhou}`))
  const second = await signIn(zhou, at)
  expect(second.eventsNamed('MESSAGE_RECEIVED').map(({ ID, conversationID, flow }: Message) => [ID, conversationID, flow])).toEqual([['sent twice', `C2C${chen}`, 'in']])
})

it('keeps a message unread until the user has seen it, even if one of their own goes out meanwhile', async () => {
  const [mine, theirs] = [await signIn(chen), await signIn(zhou)]
  await theirs.ask('sendMessage', text('not seen yet', `C2C${chen}`))
  await mine.ask('sendMessage', text('a photo that took long', `C2C${zhou}`))
  expect(mine.eventsNamed('CONVERSATION_LIST_UPDATED').at(-1)).toMatchObject({ conversationID: `C2C${zhou}`, unreadCount: 1 })
})

it('lets only the owner rename a group, and makes another member the owner when they leave', async () => {
  const [owner, member] = [await signIn(chen), await signIn(zhou)]
  const settings = { name: '周末看房', avatar: '', introduction: '', notification: '', muteAllMembers: false, joinOption: '', inviteOption: '' }
  const { groupID } = (await owner.ask('createGroup', { ...settings, memberList: [{ userID: zhou }] })).data.group
  expect(await member.ask('updateGroupProfile', { ...settings, groupID, name: '别的' })).toMatchObject({ code: '1' })
  await owner.ask('updateGroupProfile', { ...settings, groupID, name: '周日看房' })
  await owner.ask('quitGroup', { groupID })
  expect(await member.ask('getGroupProfile', { groupID })).toMatchObject({ data: { group: { name: '周日看房', memberCount: 1, selfInfo: { role: 'Owner' } } } })
  expect(member.eventsNamed('MESSAGE_RECEIVED').map(({ type }: Message) => type)).toEqual(['CustomElem', 'GroupTipElem', 'GroupTipElem'])
  expect(owner.eventsNamed('MESSAGE_RECEIVED').map(({ type }: Message) => type), 'what is written in their name too').toEqual(['CustomElem', 'GroupTipElem'])
  expect(await owner.ask('getGroupProfile', { groupID })).toMatchObject({ code: '1' })
})

it('does not list chats that were only opened, nor show old messages as unread to new members', async () => {
  const looker = await signIn(jiang)
  await looker.ask('getMessageList', { conversationID: `C2C${chen}` })
  await looker.ask('setMessageRead', { conversationID: `C2C${chen}` })
  const owner = await signIn(manager)
  await owner.ask('addGroupMember', { groupID: '701', userIDList: [shen] })
  const [seen, joined] = [await signIn(chen), await signIn(shen)]
  await expect.poll(() => joined.eventsNamed('CONVERSATION_LIST_UPDATED').find(({ conversationID }: Conversation) => conversationID === 'GROUP701')).toMatchObject({ unreadCount: 0 })
  const listed = [...looker.eventsNamed('CONVERSATION_LIST_UPDATED'), ...seen.eventsNamed('CONVERSATION_LIST_UPDATED')].map(({ conversationID }: Conversation) => conversationID)
  expect(listed).toContain('GROUP701')
  expect(listed.filter(id => [`C2C${chen}`, `C2C${jiang}`].includes(id))).toEqual([])
})

it('removes a user from their groups when they delete their account', async () => {
  const phone = '13600002107'
  const leaving = await asUser(phone)
  const { data: { token } } = await leaving(logoutResetSmsCode, { phone })
  await leaving(logoutDeregister, { token, code: '123456' })
  const { ask } = await signIn(manager)
  const { data } = await ask('getGroupMemberList', { groupID: '702', count: 10, offset: 0 })
  expect(data.memberList.map(({ userID }: { userID: string }) => userID)).not.toContain(accIdOf('107'))
})
