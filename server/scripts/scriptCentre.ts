import type { ScriptTitle } from '@/api/rhetoric'
import { DAY, startOfDay } from '@/utils/date'
import { recordings } from '../recordings/recordings'
import { flatScript } from './flatScript'

/** A sentence under a title of a script. If it has an `audioId`, it is taken from that recording. */
export interface ScriptSentence {
  id: string
  titleId: string
  userId: string
  text: string
  createTime: number
  /** When to say the sentence. */
  note?: string
  isKey?: boolean
  /** 1: used most, 2: led to the most deals, 3: used by the best consultants. */
  tags?: number[]
  audioId?: string
  beginTime?: number
  endTime?: number
}

export interface Script { id: string, name: string, estateId: string, userId: string, createTime: number, titles: ScriptTitle[] }

export const scripts: Script[] = []
export const scriptSentences: ScriptSentence[] = []

/** `spoken`: the index of a sentence in the demo speech, which users can then play. `text`: the words to show, if they are not those of the speech. */
export interface SentenceDraft { text?: string, spoken?: number, by?: string, note?: string, isKey?: boolean, tags?: number[] }
export type Outline = [title: string, said: SentenceDraft[], parts?: Outline][]

const EVENING_MS = 18.4 * 3600000
const demoRecording = recordings[0]!
let nextTitle = 6100
let nextSentence = 62000

function addTitle([rhetoricContext, said, parts = []]: Outline[number], createTime: number): ScriptTitle {
  const id = String(++nextTitle)
  for (const { text, spoken, by = '101', ...more } of said) {
    const heard = spoken === undefined ? undefined : demoRecording.transcriptList[spoken]!
    const source = heard && { audioId: demoRecording.id, beginTime: heard.beginTime, endTime: heard.endTime }
    scriptSentences.push({ id: String(++nextSentence), titleId: id, userId: by, text: text ?? heard!.text, createTime, ...more, ...source })
  }
  return { id, rhetoricContext, children: parts.map(part => addTitle(part, createTime)) }
}

function addScript(id: string, name: string, daysAgo: number, outline: Outline): void {
  const createTime = startOfDay() - daysAgo * DAY + EVENING_MS
  scripts.push({ id, name, estateId: '501', userId: '104', createTime, titles: outline.map(part => addTitle(part, createTime)) })
}

addScript('6001', '云栖江湾标准说辞', 12, [
  ['区位与配套', [], [
    ['教育配套', [
      { spoken: 4, note: '客户带孩子来访时先讲这一段，再讲户型。', tags: [1, 3] },
      { spoken: 6, isKey: true, tags: [1, 2] },
      { spoken: 8, by: '102', isKey: true },
    ]],
    ['交通配套', [
      { spoken: 16, tags: [1] },
      { text: '您平时上班在哪一带？我把门到门的时间算给您看，早高峰和平峰分开算。', by: '103', note: '先问再讲，只讲客户用得到的那条线。', tags: [3] },
    ]],
    ['商业与医疗', [
      { text: '南门过一条马路就是社区商业街，买菜、药店和早餐都在五分钟里；大一点的购物中心坐地铁两站。', by: '105' },
      { text: '市一医院滨江院区开车十二分钟，老人的慢性病药在社区卫生服务站就能配。', by: '106', tags: [2] },
    ]],
  ]],
  ['产品价值', [], [
    ['户型讲解', [
      { spoken: 10, tags: [1] },
      { spoken: 12, isKey: true, tags: [1, 3] },
      { spoken: 14, note: '带一把卷尺，请客户自己量。', tags: [3] },
    ]],
    ['园林与车位', [{ spoken: 18, tags: [1, 2] }]],
    ['物业服务', [{ text: '物业费每月每平三块二，包含二十四小时管家；业主群里报修，两小时内有人上门。', by: '103' }]],
  ]],
  ['待整理', []],
  ['价格与付款', [], [
    ['首付与月供', [
      { spoken: 20, tags: [2] },
      { spoken: 22, isKey: true, tags: [2, 3], note: '报完总价马上给首付和月供，不让客户自己心算。' },
    ]],
    ['优惠说明', [{ spoken: 30, tags: [2] }]],
  ]],
])
addScript('6002', '竞品应对说辞', 30, [
  ['周边楼盘', [], [
    ['价格对比', [{ spoken: 24, tags: [1, 3], isKey: true }, { text: '单价便宜两千，一百平就是二十万；可是离地铁远一公里，每天来回多走两公里，十年就是七千公里。您看哪个更划算？', by: '102', tags: [3] }]],
    ['距离与交通', [{ text: '两边我都陪客户走过：从那边到地铁口十九分钟，从我们这里八分钟。您可以今天就走一遍。', by: '105', tags: [1] }]],
  ]],
  ['二手房', [], [
    ['税费', [{ text: '满两年的二手房，契税、个税和中介费加起来大约是总价的四个点，四百万就是十六万，这笔钱贷不出来。', by: '106' }]],
    ['装修成本', [{ text: '十五年的房子水电都要重做，一百平米十八万起，还要等五个月。我们是精装，交房就能住。', by: '101', tags: [2] }]],
  ]],
])
addScript('6003', '新人开场白', 45, [['开场', [], [['迎接', [
  { spoken: 0, tags: [1] },
  { spoken: 2, isKey: true, tags: [1, 3] },
]]]]])
addScript('6004', '云栖江湾一房一说', 6, flatScript)

export const scriptsOf = (estateId: string) => scripts.filter(script => script.estateId === estateId)

// ── A script as one list ────────────────────────────────────────────────────

export type Line = { id: string, parentId: string, level: 1 | 2, text: string }
  | { id: string, parentId: string, level: 0, text: string, sentence: ScriptSentence }
  | { id: string, parentId: string, level: 30, text: string }

/** The lines of a script. With `tags`, only sentences that have one of them, and the titles above these. */
export function linesOf({ titles }: Script, tags: number[] = []): Line[] {
  const sentences = scriptSentences.filter(sentence => !tags.length || sentence.tags?.some(tag => tags.includes(tag)))

  function under({ id, rhetoricContext: text, children = [] }: ScriptTitle, parentId: string): Line[] {
    const lines = sentences.filter(({ titleId }) => titleId === id).flatMap((sentence): Line[] => [
      ...sentence.note ? [{ id: `${sentence.id}-note`, parentId: id, level: 30 as const, text: sentence.note }] : [],
      { id: sentence.id, parentId: id, level: 0, text: sentence.text, sentence },
    ])
    const below = [...lines, ...children.flatMap(child => under(child, id))]
    return tags.length && !below.length ? [] : [{ id, parentId, level: parentId === '0' ? 1 : 2, text }, ...below]
  }
  return titles.flatMap(title => under(title, '0'))
}

export const sentencesOf = (script: Script) => linesOf(script).flatMap(line => line.level === 0 ? line.sentence : [])
