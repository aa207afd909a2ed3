import { expect, it } from 'vitest'
import { diagnosisLine } from './diagnosis'
import { formatTalkTime } from './talkTime'

function text(...input: Parameters<typeof diagnosisLine>) {
  const { prefix, score, comparison, difference } = diagnosisLine(...input)
  return [prefix, score, comparison, difference].join('|')
}

it.each([
  [1, { scoringType: 3, score: 85, compareDiff: 5, rise: true }, '本次接待服务分|85 分|高于同类客户|5%'],
  [1, { scoringType: 6, score: 0, compareDiff: null, rise: null }, '其中接待时间|空 分钟||'],
  [1, { scoringType: 4, score: 61, compareDiff: 7, rise: null }, '销讲执行率|61 %|低于同类客户|7%'],
  [2, { scoringType: 1, score: 3, compareDiff: 2, rise: null }, '该客户到访案场|3 次|当前客户|认购'],
  [2, { scoringType: 2, score: 'A', compareDiff: '', rise: null }, 'AI判断客户意向为|A|人工核定为|空'],
] as const)('describes a figure and its comparison: type %s, %o', (type, figure, words) => expect(text(type, figure)).toBe(words))

it.each([['60.00 秒', 59999], ['01分钟00秒', 60000], ['61分钟00秒', 3660000], ['0.00 秒', 0], ['00分钟00秒', undefined]])('shows the time spent on a talk point: %s', (words, ms) => expect(formatTalkTime(ms)).toBe(words))
