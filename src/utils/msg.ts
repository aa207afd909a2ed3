import type { Conversation, Message, MessageOf } from '@/api/chat'
import { readJson } from './readJson'

export const operationTypeMap: Record<number, string> = {
  1: '加入了群组',
  2: '退出了群组',
  3: '有群成员被踢出群',
  4: '有群成员被设为管理员',
  5: '有群成员被撤销管理员',
  6: '群组资料变更',
  7: '群成员资料变更',
  10: '封禁直播群群成员',
  11: '解封直播群群成员',
}

/** Stands for all members in the list of accounts that a message mentions. */
const AT_ALL = 'MSG_AT_ALL'

export function getTipMsg({ payload: { operationType, memberList }, nick }: Pick<MessageOf<'GroupTipElem'>, 'payload' | 'nick'>): string {
  const text = operationTypeMap[operationType]
  const names = { 1: memberList?.map(({ nick }) => nick).join(), 2: nick }[operationType] ?? ''
  return text ? `${names} ${text}` : ''
}

/** `prefix` is highlighted before the content. */
export interface Summary { prefix: string, content: string }

interface CardSummary { title: string, messageForShow: Partial<Summary> }

function summarise(message: Message, me = ''): Summary {
  const { messageForShow = '', cloudCustomData } = message
  const plain = (content: string): Summary => ({ prefix: '', content })
  switch (message.type) {
    case 'TextElem': {
      const mentioned = Object.keys(readJson(cloudCustomData))
      const prefix = mentioned.includes(AT_ALL) ? '[@所有人]' : mentioned.includes(me) ? '[有人@我]' : ''
      return { prefix, content: message.payload.text ?? '' }
    }
    case 'CustomElem': {
      const { title, messageForShow: summary } = readJson<CardSummary>(message.payload.data)
      return { prefix: summary?.prefix || '', content: summary?.content || title || messageForShow || '[卡片]' }
    }
    case 'ImageElem': return plain('[图片]')
    case 'SoundElem': return plain(`[语音] ${message.payload.second ?? 0}‘’`)
    case 'GroupSystemNoticeElem': return plain(messageForShow)
    case 'GroupTipElem': return plain(getTipMsg(message) || messageForShow)
    default: return plain(Object.keys((message as Message).payload ?? {}).length ? '[未知]' : '')
  }
}

/** One line for the newest message of a conversation, as the account `me` reads it. */
export function msgAbstract({ type, lastMessage }: Pick<Conversation, 'type' | 'lastMessage'>, me = ''): Summary {
  if (!lastMessage)
    return { prefix: '', content: '[未知]' }
  const summary = summarise(lastMessage, me)
  return type === 'GROUP' ? { ...summary, content: [lastMessage.nick, summary.content].filter(Boolean).join(': ') } : summary
}
