import type { ProfileField } from '../customers/customerFields'
import type { Profile } from '../customers/customers'
import type { Assessment } from './assessments'
import type { Recall } from '@/api/assessment'
import type { AssessmentHits } from '@/api/recording'
import type { FieldAnswer } from '@/utils/answers'
import { labelHitsOf } from '../models/models'
import { recordingOf } from '../recordings/recordings'
import { answerIn } from './tableAnswers'

/** Words in a customer's sentence, and the answer that they suggest. */
const clues: [key: keyof Profile, words: string, told: string | string[]][] = [
  ['purpose', '自己住', '自住'],
  ['rooms', '四房的客厅', '四房'],
  ['concerns', '学区已经确定', ['学区', '地铁距离', '停车位']],
  ['family', '孩子明年上小学', '三口之家'],
  ['schooling', '孩子明年上小学', '学龄前'],
  ['decides', '我们心里就有数', '共同决定'],
  ['rivals', '隔壁那个楼盘', '隔壁的楼盘，便宜两千'],
  ['wish', '中间楼层', '能不能先留一套中间楼层的？'],
]

/** Finds the sentence in the visit's recordings that contains the answer for this field. */
export function findEvidence({ visit }: Assessment, { key }: ProfileField) {
  const [, words, told] = clues.find(([about]) => about === key) ?? []
  return visit.recordingIds.flatMap((audioId) => {
    const sentence = words && recordingOf(audioId)?.transcriptList.find(({ role, text }) => role !== -1 && text.includes(words))
    return sentence ? [{ audioId, sentence, told: told!, words: words! }] : []
  })[0]
}

/** The same sentence, as an answer in the table. */
export function answerFromEvidence(assessment: Assessment, field: ProfileField): FieldAnswer | undefined {
  const evidence = findEvidence(assessment, field)
  return evidence && answerIn({ ...assessment.customer.profile, [field.key]: evidence.told }, field)
}

/** The same sentence, as a passage of the recording. */
export function passageOf(assessment: Assessment, field: ProfileField): AssessmentHits | undefined {
  const evidence = findEvidence(assessment, field)
  if (!evidence)
    return
  const { audioId, words, sentence: { beginTime, endTime, text } } = evidence
  const { id, title } = field
  const hit = {
    hitId: '',
    speechId: '',
    speechName: title,
    modelId: '',
    beginTime,
    endTime,
    text,
    matches: [words],
    feedback: 0,
    checkStatus: -1,
  }
  return { id, name: title, val: title, modelId: '', audioId, hitItemList: [hit] }
}

/** All that could help to remember the answer. */
export function recallsOf(assessment: Assessment, field: ProfileField): Recall[] {
  const { profile } = assessment.customer
  const fieldId = field.id
  const evidence = findEvidence(assessment, field)
  const spoken = assessment.visit.recordingIds.flatMap(labelHitsOf)
  const recalls: Recall[] = []
  if (evidence) {
    const { audioId, sentence: { text, beginTime } } = evidence
    const passage = { audioId, beginTime }
    const hit = spoken.find(hit => hit.audioId === audioId && hit.beginTime === beginTime)
    const dialogue = hit && { fileId: audioId, speechId: hit.speechId, speechName: hit.speechName }
    const source = dialogue
      ? { priorityCode: 'DIALOGUE', priorityName: '录音分析', dialogue }
      : { priorityCode: 'AI_AUXILIARY_PORTRAIT', priorityName: 'AI辅助画像', gpt: passage, aiPortrait: passage }
    recalls.push({ fieldId, ...answerFromEvidence(assessment, field), textFragment: text, ...source })
  }
  const names = [...new Set(spoken.map(({ speechName }) => speechName))]
  if (field.key === 'concerns' && names.length)
    recalls.push({ fieldId, value: names.join(','), priorityCode: 'GPT', priorityName: '大模型', textFragment: `接待中提到${names.join('、')}` })
  if (assessment.visit.order > 1 && String(profile[field.key]))
    recalls.push({ fieldId, ...answerIn(profile, field), priorityCode: 'LAST_DIZEV', priorityName: '上次盘客' })
  return recalls
}
