import type { Sentence } from '@/api/audio'
import { DAY, HOUR, startOfDay } from '@/utils/date'
import { createRandom } from '../core/random'
import { cutSound } from './sound'

/** What is said in files/speech.mp3: the speaker, when it begins and ends, and the words. */
const speech: [role: number, beginTime: number, endTime: number, text: string][] = [
  [-1, 600, 8185, '您好，欢迎来到云栖江湾。我是您的置业顾问陈婉清，两位是第一次来吗？'],
  [1, 8635, 12257, '对，朋友推荐的，今天先过来看看。'],
  [-1, 12707, 19228, '好的。先请教一下，两位买房主要是自己住，还是给父母准备？'],
  [2, 19678, 24643, '自己住。孩子明年上小学，想换个大一点的。'],
  [-1, 25093, 32658, '那学校一定是最关心的。小区东门出去三百米，就是云栖实验小学。'],
  [2, 33107, 37129, '学区已经确定了吗？会不会明年又变？'],
  [-1, 37579, 44310, '今年刚划进学区，文件在这里。以后每年以教育局公布的为准。'],
  [1, 44760, 50912, '这点讲得实在。那初中呢？搬一次家，总不能只管六年。'],
  [-1, 51362, 58312, '对口云栖中学，走路十分钟。您可以把两所学校的资料带回去看。'],
  [2, 58762, 61816, '好。现在还有哪些户型？'],
  [-1, 62266, 67949, '主推两种，一百零八平的三房，和一百二十八平的四房。'],
  [1, 68399, 70410, '四房的客厅有多宽？'],
  [-1, 70860, 76458, '客厅开间四米二，连着七米的阳台，冬天下午也有太阳。'],
  [2, 76908, 81733, '厨房能放下双开门冰箱吗？我们家做饭多。'],
  [-1, 82183, 88275, '可以，冰箱位留了一米。等一下去样板间，您亲自量一量。'],
  [1, 88725, 93480, '交通怎么样？我在城里上班，每天要坐地铁。'],
  [-1, 93930, 100742, '六号线江湾站，走路八分钟，到市中心二十五分钟，不用换乘。'],
  [1, 101192, 103837, '那还可以。停车位够不够？'],
  [-1, 104287, 111129, '一户一点二个车位，全部在地下，人车分流，孩子在院子里跑也放心。'],
  [2, 111579, 114403, '价格呢？四房大概多少钱？'],
  [-1, 114853, 121269, '均价三万二，四房总价四百一十万左右，楼层不同会有差别。'],
  [1, 121719, 124914, '有点超预算。首付最少要多少？'],
  [-1, 125364, 132224, '首套首付两成，大约八十二万，月供一万四上下，我给您算一张表。'],
  [2, 132674, 136337, '隔壁那个楼盘便宜两千，我们也在看。'],
  [-1, 136787, 142326, '那边我也熟。他们离地铁远一公里，物业费倒是便宜一些。'],
  [1, 142776, 147672, '你这么说，我们心里就有数了。以后房价会涨吗？'],
  [-1, 148122, 152862, '这里位置好，肯定会涨，明年至少涨一成。'],
  [1, 153312, 154954, '这个可不好说吧。'],
  [-1, 155404, 160798, '您说得对，涨跌谁也保证不了，自住还是看合不合适。'],
  [2, 161248, 164353, '能不能先留一套中间楼层的？'],
  [-1, 164803, 171678, '可以登记意向，不收钱，保留三天。我建议看十二楼，视野最好。'],
  [1, 172128, 176135, '行，那先看样板间，再坐下来算账。'],
  [-1, 176585, 180886, '好的，这边请。门口有鞋套，小心台阶。'],
]
const SPEECH_MS = 181440

const dialogue: Sentence[] = speech.map(([role, beginTime, endTime, text]) => ({ role, beginTime, endTime, text }))

export interface Recording {
  id: string
  audioName: string
  userId: string
  estateId: string
  startTime: number
  duration: number
  url: string
  status: number
  /** Whether the recording counts as a reception. `invalidReason` stays when a user marks it as valid again. */
  hasValid: number
  invalidReason: string
  transcriptList: Sentence[]
}

const today = startOfDay()

/** A recording of the demo speech with its text, unless `more` says otherwise. */
export function createRecording(
  id: string,
  audioName: string,
  userId: string,
  startTime: number,
  more: Partial<Recording> = {},
): Recording {
  return {
    id,
    audioName,
    userId,
    estateId: '501',
    startTime,
    duration: SPEECH_MS,
    url: '/files/speech.mp3',
    status: 2,
    hasValid: 1,
    invalidReason: '',
    transcriptList: dialogue,
    ...more,
  }
}

/** The sentences between two times. Their own times then count from `from`. */
export function cutText(sentences: Sentence[], from: number, to: number): Sentence[] {
  return sentences
    .filter(({ beginTime, endTime }) => endTime > from && beginTime < to)
    .map(sentence => ({ ...sentence, beginTime: Math.max(0, sentence.beginTime - from), endTime: Math.min(to, sentence.endTime) - from }))
}

/** These sentences of the demo speech, several times in a row. */
function repeated(sentences: Sentence[], times: number): Sentence[] {
  const after = (ms: number) => sentences.map(sentence => ({
    ...sentence,
    beginTime: sentence.beginTime + ms,
    endTime: sentence.endTime + ms,
  }))
  return Array.from({ length: times }, (_, at) => after(at * SPEECH_MS)).flat()
}

/** The text of a part of the demo speech. The speech is repeated when the part is longer. */
export const textOf = (from: number, to: number) => cutText(repeated(dialogue, Math.ceil(to / SPEECH_MS)), from, to)

export function cutRecording(from: number, to: number): Partial<Recording> {
  return { duration: to - from, url: cutSound(from, to), transcriptList: textOf(from, to) }
}

function tooShort(duration: number, more: Partial<Recording> = {}): Partial<Recording> {
  return { ...cutRecording(0, duration), hasValid: 0, invalidReason: '录音过短', ...more }
}

/** Long recordings repeat the demo speech, but each of its sentences counts only once. */
export function withoutRepeats(sentences: Sentence[]): Sentence[] {
  const byText = new Map(sentences.toReversed().map(sentence => [sentence.text, sentence]))
  return [...byText.values()].reverse()
}

/** A badge left on all morning, transcribed phrase by phrase. */
function longMorning(): Partial<Recording> {
  const phrases = dialogue.flatMap(({ role, beginTime, endTime, text }) => {
    const perLetter = (endTime - beginTime) / text.length
    return [...text.matchAll(/[^，。？]+[，。？]/g)].map(({ 0: phrase, index }) => ({
      role,
      text: phrase,
      beginTime: Math.round(beginTime + index * perLetter),
      endTime: Math.round(beginTime + (index + phrase.length) * perLetter),
    }))
  })
  const times = 63
  return { duration: times * SPEECH_MS, url: `/files/speech.mp3?times=${times}`, transcriptList: repeated(phrases, times) }
}

export const recordings: Recording[] = [
  createRecording('2001', '沈嘉禾 首访接待', '101', today - DAY + 10.5 * HOUR),
  createRecording('2002', '样板间讲解', '102', today - DAY + 15 * HOUR),
  createRecording('2003', '沙盘讲解', '105', today - 2 * DAY + 14 * HOUR),
  createRecording('2004', '周末开放日', '101', today - 3 * DAY + 9 * HOUR, longMorning()),
  createRecording('2005', '电梯口交谈', '101', today - 3 * DAY + 16 * HOUR, { status: 1, transcriptList: [] }),
  createRecording('2006', '云栖江湾一期老业主答谢会暨二期样板间开放日接待（第二场）', '101', today - 4 * DAY + 10 * HOUR, { status: 6 }),
  createRecording('2007', '停车场寒暄', '101', today - 4 * DAY + 17 * HOUR, { status: 5, transcriptList: [] }),
  createRecording('2008', '门口问路', '101', today - 2 * DAY + 9.2 * HOUR, tooShort(12240)),
  createRecording('2009', '前台登记', '106', today - 4 * DAY + 13.4 * HOUR, tooShort(24624)),
]

const { randomInt, randomItem } = createRandom(20260603)

/** Recordings of badges that were switched on by mistake. Those of one kind haven't been marked as invalid yet. */
const mishaps: [audioName: string, seconds: number, more?: Partial<Recording>][] = [
  ['门口问路', 14],
  ['取资料', 22],
  ['样板间开门', 31, { hasValid: 1, invalidReason: '' }],
  ['口袋里的录音', 47, { invalidReason: '空录音', transcriptList: [] }],
  ['室外沙盘 风声', 58, { invalidReason: '声音模糊' }],
]
const wearers = [['102', '501'], ['103', '501'], ['105', '501'], ['106', '501'], ['107', '501'], ['111', '504']] as const
recordings.push(...wearers.flatMap(([userId, estateId], at) => Array.from({ length: 3 }, (_, nth) => {
  const [audioName, seconds, more] = randomItem(mishaps)
  const startTime = today - randomInt(2, 50) * DAY + randomInt(18, 34) * HOUR / 2
  return createRecording(String(2010 + at * 3 + nth), audioName, userId, startTime, { estateId, ...tooShort(seconds * 1000, more) })
})))

export const recordingOf = (id: string) => recordings.find(recording => recording.id === id)

const SHORT_MS = 60000
/** Too short to hold a reception. */
export const isShort = ({ duration }: Recording) => duration < SHORT_MS
/** Worth a look: marked invalid, or too short. */
export const isAbnormal = (recording: Recording) => !recording.hasValid || isShort(recording)
