import type { Comparison } from '@/api/assessmentMeeting'
import { dealStateEnum } from '@/utils/labels/customer'

interface Label {
  prefix: string
  unit?: string
  /** The words before the difference, if the figure is not compared with similar customers. */
  against?: string
  difference?: (value: Comparison['compareDiff']) => string
}

const rates: Record<number, Label> = {
  4: { prefix: '销讲执行率', unit: '%' },
  5: { prefix: '挖需率', unit: '%' },
  7: { prefix: '客户互动率', unit: '%' },
  8: { prefix: '客户破冰值', unit: '%' },
}

/** By scoring type, for the figures of one reception (1) and of all receptions of a customer (2). */
const labels: Record<1 | 2, Record<number, Label>> = {
  1: {
    ...rates,
    3: { prefix: '本次接待服务分', unit: '分' },
    6: { prefix: '其中接待时间', unit: '分钟' },
  },
  2: {
    1: { prefix: '该客户到访案场', unit: '次', against: '当前客户', difference: value => dealStateEnum[String(value)] ?? '' },
    2: { prefix: 'AI判断客户意向为', against: '人工核定为', difference: value => String(value || '空') },
    3: { prefix: '客户综合服务分' },
    4: { prefix: '综合销讲执行率', unit: '%' },
    5: { prefix: '综合挖需率', unit: '%' },
    6: { prefix: '平均接待时间', unit: '分钟' },
    7: { prefix: '平均客户互动率', unit: '%' },
    8: { prefix: '综合客户破冰值', unit: '%' },
  },
}

/** A figure in words: "本次接待服务分 88 分，高于同类客户 5%". */
export function diagnosisLine(type: 1 | 2, { scoringType, score, compareDiff, rise }: Comparison) {
  const { prefix, unit = '', against, difference } = labels[type][scoringType] ?? { prefix: '' }
  const isCompared = (rise ?? compareDiff ?? null) !== null
  const percentage = compareDiff ?? null
  return {
    prefix,
    score: `${score || '空'} ${unit}`.trim(),
    comparison: isCompared ? against ?? `${rise ? '高于' : '低于'}同类客户` : '',
    difference: difference ? difference(compareDiff) : percentage === null ? '' : `${percentage}%`,
    rise,
  }
}
