import type { Content, Conversation, Message } from '@/api/chat'
import { expect, it } from 'vitest'
import { getTipMsg, msgAbstract } from './msg'

const text = (text: string): Content => ({ type: 'TextElem', payload: { text } })
const card = (card: object): Content => ({ type: 'CustomElem', payload: { data: JSON.stringify(card) } })
const tip = (operationType: number, ...nicks: string[]): Content => ({ type: 'GroupTipElem', payload: { operationType, memberList: nicks.map(nick => ({ userID: nick, nick })) } })
function summary(content: Content, more: Partial<Message> = {}, type: Conversation['type'] = 'C2C') {
  const { prefix, content: line } = msgAbstract({ type, lastMessage: { nick: '沈立', ...content, ...more } as Conversation['lastMessage'] }, 'me')
  return prefix + line
}

it.each<[string, Content, Partial<Message>?, Conversation['type']?]>([
  ['你好', text('你好')],
  ['沈立: 你好', text('你好'), {}, 'GROUP'],
  ['[有人@我]你好', text('你好'), { cloudCustomData: '{"me":{}}' }],
  ['[@所有人]你好', text('你好'), { cloudCustomData: '{"me":{},"MSG_AT_ALL":{}}' }],
  ['@许静宜 你好', text('@许静宜 你好'), { cloudCustomData: '{"somebody":{}}' }],
  ['附加数据坏了', text('附加数据坏了'), { cloudCustomData: 'no json' }],
  ['[图片]', { type: 'ImageElem', payload: { imageInfoArray: [] } }],
  ['沈立: [语音] 12‘’', { type: 'SoundElem', payload: { url: '', second: 12 } }, {}, 'GROUP'],
  ['客户已到访', card({ title: '客户已到访' })],
  ['[紧急]请接待', card({ title: '客户已到访', messageForShow: { prefix: '[紧急]', content: '请接待' } })],
  ['建群通知', card({}), { messageForShow: '建群通知' }],
  ['[卡片]', { type: 'CustomElem', payload: { data: '{' } }],
  ['许静宜,江涛 加入了群组', tip(1, '许静宜', '江涛')],
  ['群提示', tip(8), { messageForShow: '群提示' }],
  ['群已解散', { type: 'GroupSystemNoticeElem', payload: {} }, { messageForShow: '群已解散' }],
  ['[未知]', { type: 'FaceElem', payload: { index: 1 } } as unknown as Content],
])('sums a message up as "%s"', (line, content, more, type) => {
  expect(summary(content, more, type)).toBe(line)
})

it('shows "[未知]" for a conversation without messages', () => {
  expect(msgAbstract({ type: 'GROUP' })).toEqual({ prefix: '', content: '[未知]' })
})

it('names a member who left a group, but not one who was removed', () => {
  const said = (operationType: number) => getTipMsg({ nick: '沈立', payload: { operationType, memberList: [] } })
  expect([2, 3, 8].map(said)).toEqual(['沈立 退出了群组', ' 有群成员被踢出群', ''])
})
