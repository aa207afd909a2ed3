import type { Room } from './chat'
import type { Content, GroupSettings } from '@/api/chat'
import type { Day } from '@/utils/day'
import { DAY, MINUTE, toTime } from '@/utils/date'
import { addDays } from '@/utils/day'
import { managersOf, people, staffIn } from '../account/people'
import { batchIdOf, batchOf } from '../assessment/assessments'
import { statusOf } from '../customers/customerFacts'
import { customers } from '../customers/customers'
import { badgeWornBy } from '../reception/badges'
import { reportCardsFor } from '../reports/reportCards'
import { approvalCard, approvals } from '../visits/approvals'
import { accIdOf, assistants, profileOf } from './accounts'
import { arrivalCard, card, openButton, rows } from './cards'
import { addMessage, createRoom } from './chat'

const [chen, zhou, xu, manager, shen, luo, han] = ['101', '102', '103', '104', '105', '106', '107'].map(accIdOf) as [string, string, string, string, string, string, string]

const text = (text: string): Content => ({ type: 'TextElem', payload: { text } })
const voice = (second: number): Content => ({ type: 'SoundElem', payload: { url: `/files/chat/voice-${second}.mp3`, second } })
const floorPlan: Content = { type: 'ImageElem', payload: { imageInfoArray: [{ url: '/files/chat/floor-plan.svg', width: 680, height: 440 }, { url: '/files/chat/floor-plan.svg', width: 680, height: 440 }] } }
const formatMinutesAgo = (minutesAgo: number) => new Date(Date.now() - minutesAgo * MINUTE).toLocaleString('zh-CN', { timeZone: 'Asia/Shanghai', dateStyle: 'short', timeStyle: 'short' })
function mentions(...userIDs: string[]): string {
  const named = userIDs.map(userID => [userID, { userID, nick: profileOf(userID)!.nick }])
  return JSON.stringify(Object.fromEntries(named))
}

function createGroup(groupID: string, name: string, members: string[], settings: Partial<GroupSettings> = {}): Room {
  return createRoom(members, {
    groupID,
    owner: members[0]!,
    name,
    avatar: '/files/faces/group.svg',
    introduction: '',
    notification: '',
    muteAllMembers: false,
    joinOption: 'FreeAccess',
    inviteOption: 'FreeAccess',
    ...settings,
  })
}

type DemoMessage = [minutesAgo: number, from: string, content: Content | string, cloudCustomData?: string]

/** Writes these messages into a room. The last `unread` of them are unread for everybody but their writer. */
function addMessages(room: Room, demoMessages: DemoMessage[], unread = 0): void {
  const messages = demoMessages.map(([minutesAgo, from, content, cloudCustomData]) =>
    addMessage(room, from, typeof content === 'string' ? text(content) : content, { time: Date.now() - minutesAgo * MINUTE, cloudCustomData }).message)
  const read = messages.at(-1 - unread)?.sequence ?? 0
  room.members.forEach(memberState => memberState.read = Math.max(memberState.read, read))
}

const smallTalk = [
  '早会改到九点一刻，别忘了带上周的来访表',
  '看中{n}楼的客户想再看一次样板间',
  '好的，我来安排',
  '客户问{n}楼的采光怎么样，有实景照片吗',
  '有的，我发到群里',
  '渠道刚报备了{n}组客户，来访时核对一下',
  '辛苦了',
  '贷款政策有更新，先别给客户承诺利率',
  '收到',
  '{n}号车位还在吗？老客户想加购',
  '在的，已经帮你留了',
  '晚上一起复盘一下今天的录音吧',
]

/** Everyday messages up to yesterday, 13 a day from nine in the morning in Shanghai. */
function addSmallTalk(room: Room, count: number): void {
  const writers = [...room.members.keys()]
  const morning = new Date().setUTCHours(1, 0, 0, 0)
  addMessages(room, Array.from({ length: count }, (_, at) => {
    const left = count - 1 - at
    const time = morning - (1 + Math.floor(left / 13)) * DAY + (12 - left % 13) * 45 * MINUTE
    return [(Date.now() - time) / MINUTE, writers[at % writers.length]!, smallTalk[at % smallTalk.length]!.replace('{n}', String(2 + at * 7 % 25))]
  }))
}

const visitor = customers.find(customer => customer.estateId === '501' && statusOf(customer) === 'IN_SERVICE')!

const team = createGroup('701', '云栖江湾销售一组', [manager, chen, zhou, xu])
addSmallTalk(team, 90)
addMessages(team, [
  [95, manager, { type: 'GroupTipElem', payload: { operationType: 6 } }],
  [52, zhou, '@陈婉清 三期的户型图发我一份', mentions(chen)],
  [51, chen, floorPlan],
  [40, xu, voice(12)],
  [31, assistants.reception, arrivalCard(visitor, formatMinutesAgo(31))],
  [30, xu, '收到，我去大门口接'],
  [6, zhou, '@陈婉清 3号样板间空出来了', mentions(chen)],
], 1)

const holiday = createGroup('702', '云栖江湾二期周末节假日来访接待保障与样板间调度协同群', [manager, chen, zhou, xu, shen, luo, han])
addMessages(holiday, [
  [2900, manager, '周末排班表已经更新，请大家核对自己的班次'],
  [2890, luo, '我和韩立新换了周六下午的班'],
  [2870, manager, '@所有人 明早八点半在售楼处集合', JSON.stringify({ MSG_AT_ALL: { userID: 'MSG_AT_ALL', nick: '所有人' } })],
])

addSmallTalk(createRoom([chen, shen]), 5000)
addMessages(createRoom([chen, manager]), [
  [1500, manager, '上周的来访复盘写好了吗'],
  [1495, manager, voice(12)],
  [1490, chen, '快写好了，今天下班前发您'],
  [18, manager, '下午三点有个老客户复访，你来接待一下'],
  [17, manager, voice(7)],
], 2)
addMessages(createRoom([chen, xu]), [[4300, xu, '谢谢你帮我带客户'], [4299, chen, '客气啦']])
addMessages(createRoom([chen, zhou]), [[1700, zhou, floorPlan]])

const managers = managersOf('501')

const minutesSinceEndOf = (day: Day) => (Date.now() - toTime(addDays(day, 1))) / MINUTE

/** The first messages of the reception assistant to the staff of the project. */
for (const person of staffIn('501')) {
  const { id } = person
  const batch = { type: '1', messageId: batchIdOf(id) }
  const badge = badgeWornBy({ userId: id, estateId: '501' })
  const messages: DemoMessage[] = []
  if (batchOf(batch.messageId, '501').length) {
    const range = rows({ 范围: '本周来访客户' })
    messages.push([1640, assistants.reception, card(2, '盘客表待核对', range, [openButton('去核对', '/plapp-beta/collect-cus-info/index', batch)])])
    messages.push([1630, assistants.reception, card(2, '录音已自动填写盘客表', range, [openButton('去核对', '/plapp-beta/dizev/index', batch)])])
  }
  if (badge) {
    const facts = rows({ 设备编号: badge.deviceNo, 剩余电量: '12%' })
    messages.push([1600, assistants.reception, card(1, '工牌电量不足', facts, [openButton('查看设备', '/plapp-aicard/aiCard/devices')])])
  }
  if (managers.includes(person))
    messages.push(...approvals.map((approval): DemoMessage => [33, assistants.reception, approvalCard(approval)]))
  if (messages.length)
    addMessages(createRoom([assistants.reception, accIdOf(id)]), messages, 1)
}

for (const person of people) {
  const cards = reportCardsFor(person)
  if (cards.length) {
    addMessages(createRoom([assistants.report, accIdOf(person.id)]), cards.map(([day, card], at) =>
      [minutesSinceEndOf(day) + cards.length - at, assistants.report, card]))
  }
}
