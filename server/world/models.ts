/*
 * Holds the speech models with their talk points and finds where recordings touch them. Each point
 * carries word lists; `analyse` picks the sentences of the right speaker by the model's category
 * and turns each one that matches into a hit. This runs once over the recordings when the module
 * loads, and figures and service scores are counted from the result. Models, talk points and the
 * chance must therefore be set up before that last step.
 */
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

/**
 * The category also steers the counting in measures: hot words come from category 1, so from 801
 * and 805 together, and risk points from category 3.
 */
export const models: Model[] = [
  { id: '801', modelName: '案场标准接待V3', modelCategory: 1 },
  { id: '802', modelName: '客户需求挖掘', modelCategory: 2 },
  { id: '803', modelName: '接待风控红线', modelCategory: 3 },
  { id: '804', modelName: '客户画像标签', modelCategory: 4 },
  { id: '805', modelName: '样板间讲解V1', modelCategory: 1 },
]

/** Models of this category listen to the customers, all others to the consultant. */
const LABELS = 4

/** Changes of these models wait until somebody has approved them. */
export const APPROVED_CATEGORIES = [3]

/**
 * The sign keeps the ids of the two lists apart: the first positive word of 901 becomes 90110, the
 * first negative one 90100.
 */
const rules = (speechId: string, sign: string, words: string[]): Rule[] => words.map((word, at) => ({ id: `${speechId}${sign}${at}`, ruleName: word, ruleValue: word }))

/** A talk point and the words that tell it; its rules are kept by the label flag, 0 or 1. */
export function talkPoint(id: string, modelId: string, name: string, words: string[], notWords: string[] = [], algorithm = 'NLP') {
  // `algorithm` is only stored here; `found` tests the words of NLP and FTR points in the same
  // way.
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
  talkPoint('921', '801', '欢迎致辞', ['欢迎来到']),
  talkPoint('922', '801', '了解到访次数', ['第一次来']),
  talkPoint('923', '801', '商业配套', ['购物中心', '商场']),
  talkPoint('924', '801', '车位与人车分流', ['车位', '人车分流']),
  talkPoint('925', '801', '价格体系', ['均价', '总价']),
  talkPoint('926', '801', '付款方案', ['首付', '月供']),
  talkPoint('927', '801', '邀约样板间', ['去样板间']),
  talkPoint('928', '801', '登记意向', ['登记意向']),
  talkPoint('929', '801', '预约复访', ['下次过来', '周末再来']),
  talkPoint('931', '802', '子女教育', ['学校一定是最关心']),
  talkPoint('932', '802', '付款能力', ['首付两成']),
  talkPoint('941', '804', '学区', ['学区', '初中']),
  talkPoint('942', '804', '地铁', ['地铁']),
  talkPoint('943', '804', '停车位', ['停车位']),
  talkPoint('944', '804', '自住', ['自己住']),
  talkPoint('945', '804', '换大房', ['换个大一点']),
  talkPoint('946', '804', '超出预算', ['超预算']),
  talkPoint('951', '805', '客厅开间', ['开间']),
  talkPoint('952', '805', '阳台采光', ['有太阳']),
  talkPoint('953', '805', '厨房收纳', ['冰箱位']),
  talkPoint('954', '805', '精装标准', ['精装', '品牌']),
]

export const modelOf = (id: string) => models.find(model => model.id === id)
export const talkPointOf = (id: string) => talkPoints.find(point => point.id === id)

/**
 * One negative word silences its whole sentence: 学区 together with 不确定 gives nothing for 901, while
 * the next sentence can still match. Without a rule map there is no match.
 */
function found({ text }: Sentence, { positiveRuleMapList = [], negativeRuleMapList = [] }: RuleMap = {}): string[] {
  const said = ({ ruleValue }: Rule) => text.includes(ruleValue)
  return negativeRuleMapList.some(said) ? [] : positiveRuleMapList.filter(said).map(({ ruleValue }) => ruleValue)
}

/**
 * Recordings with a smaller id have all their points checked; from 20000 on, each point must first
 * pass the chance.
 */
const FROM_VISITS = 20000
const { happens } = createChance(20260518)

export interface HitFact extends Hit { audioId: string }

/** Nobody says everything every time. */
const isSaidByChance = (audioId: string) => Number(audioId) < FROM_VISITS || happens(0.65)

/** Where the consultant touched these points. A badge left on all morning is not analysed. */
export function analyse({ id, duration, transcriptList }: Recording, points = talkPoints, isSaid = isSaidByChance): HitFact[] {
  // One hour in milliseconds; a recording of exactly that length is still analysed.
  if (duration > 3600000)
    return []
  // The chance is drawn once per point, not per sentence, so a point that fails is absent from the
  // whole recording. Role -1 is the consultant; a point whose model is not found is also held
  // against the consultant's sentences.
  return points.filter(() => isSaid(id)).flatMap(({ id: speechId, modelId, name, ruleMaps }) => transcriptList.filter(({ role }) => (role === -1) === (modelOf(modelId)?.modelCategory !== LABELS)).flatMap((sentence): HitFact[] => {
    const matches = found(sentence, ruleMaps[0])
    const { beginTime, endTime, text } = sentence
    // However many words match, a sentence gives one hit per point. With `checkStatus` -1 it
    // counts under the verdict `review` in `risksOf`.
    return matches.length ? [{ hitId: `${id}-${speechId}-${beginTime}`, audioId: id, speechId, speechName: name, modelId, beginTime, endTime, text, matches, feedback: 0, checkStatus: -1 }] : []
  }))
}

export const hits = recordings.flatMap(recording => analyse(recording))
