import type { Recording } from './recordings'
import type { Hit, Sentence } from '@/api/audio'
import type { Rule, RuleMap } from '@/api/model'
import { createChance } from './chance'
import { recordings } from './recordings'
import './visits'

interface Model {
  id: string
  modelName: string
  modelCategory: number
  /** The change that waits for approval. */
  proposed?: { speechId: string, hasLabel: number, rules: RuleMap }
}

export const models: Model[] = [
  { id: '801', modelName: '案场标准接待V3', modelCategory: 1 },
  { id: '802', modelName: '客户需求挖掘', modelCategory: 2 },
  { id: '803', modelName: '接待风控红线', modelCategory: 3 },
]

/** Changes of these models wait until somebody has approved them. */
export const APPROVED_CATEGORIES = [3]

const rules = (speechId: string, sign: string, words: string[]): Rule[] => words.map((word, at) => ({ id: `${speechId}${sign}${at}`, ruleName: word, ruleValue: word }))

/** A talk point and the words that tell it; its rules are kept by the label flag, 0 or 1. */
export function talkPoint(id: string, modelId: string, name: string, words: string[], notWords: string[] = [], algorithm = 'NLP') {
  const map: RuleMap = { algorithm, positiveRuleMapList: rules(id, '1', words), negativeRuleMapList: rules(id, '0', notWords) }
  return { id, modelId, name, ruleMaps: [map] as (RuleMap | undefined)[] }
}

export const talkPoints = [
  talkPoint('901', '801', '教育配套', ['实验小学', '学区', '云栖中学'], ['不确定']),
  talkPoint('902', '801', '交通配套', ['地铁', '六号线', '江湾站']),
  talkPoint('903', '801', '户型讲解', ['三房', '四房', '客厅', '阳台'], [], 'FTR'),
  talkPoint('904', '802', '购房目的', ['自己住', '给父母'], [], 'FTR'),
  talkPoint('905', '803', '夸大承诺', ['肯定会涨', '至少涨'], ['谁也保证不了']),
  talkPoint('906', '803', '贬低竞品', ['离地铁远', '质量差']),
]

export const modelOf = (id: string) => models.find(model => model.id === id)
export const talkPointOf = (id: string) => talkPoints.find(point => point.id === id)

function found({ text }: Sentence, { positiveRuleMapList = [], negativeRuleMapList = [] }: RuleMap = {}): string[] {
  const said = ({ ruleValue }: Rule) => text.includes(ruleValue)
  return negativeRuleMapList.some(said) ? [] : positiveRuleMapList.filter(said).map(({ ruleValue }) => ruleValue)
}

const FROM_VISITS = 20000
const { happens } = createChance(20260518)

export interface HitFact extends Hit { audioId: string }

/** Nobody says everything every time. */
const isSaidByChance = (audioId: string) => Number(audioId) < FROM_VISITS || happens(0.65)

/** Where the consultant touched these points. A badge left on all morning is not analysed. */
export function analyse({ id, duration, transcriptList }: Recording, points = talkPoints, isSaid = isSaidByChance): HitFact[] {
  if (duration > 3600000)
    return []
  return points.filter(() => isSaid(id)).flatMap(({ id: speechId, modelId, name, ruleMaps }) => transcriptList.filter(({ role }) => role === -1).flatMap((sentence): HitFact[] => {
    const matches = found(sentence, ruleMaps[0])
    const { beginTime, endTime, text } = sentence
    return matches.length ? [{ hitId: `${id}-${speechId}-${beginTime}`, audioId: id, speechId, speechName: name, modelId, beginTime, endTime, text, matches, feedback: 0, checkStatus: -1 }] : []
  }))
}

export const hits = recordings.flatMap(recording => analyse(recording))
