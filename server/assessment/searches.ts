import type { ProfileField } from '../customers/customerFields'
import type { Customer, Profile } from '../customers/customers'
import type { Assessment } from './assessments'
import type { KnowledgeEntry, WebPage } from '@/api/assessmentMeeting'
import { answerOf } from '../customers/customerFields'
import { isReadable, library } from '../library/library'
import { findEvidence } from './recalls'
import { answerIn } from './tableAnswers'

/** What supports an answer: the recordings, the library, customers like this one, and the web. */

export function explainAnswer(assessment: Assessment, field: ProfileField): string {
  const evidence = findEvidence(assessment, field)
  if (!evidence)
    return ''
  const savedAnswer = answerOf(assessment.customer, field)
  const newAnswer = [evidence.told].flat().join('、')
  const verdict = savedAnswer && savedAnswer !== newAnswer ? `与现有画像“${savedAnswer}”不同，建议当面确认` : '与现有画像一致'
  return `客户在接待中说：“${evidence.sentence.text.replace(/。$/, '')}”。据此判断${field.title}为${newAnswer}，${verdict}。`
}

/** Library files that contain these words are about the field. */
const topics: Partial<Record<keyof Profile, string[]>> = {
  purpose: ['购房目的', '来意'],
  rooms: ['三房', '四房'],
  concerns: ['小学', '地铁', '公园'],
  budget: ['首付', '价格'],
  payment: ['公积金', '首付'],
}

export const isInLibrary = ({ key }: ProfileField) => key in topics

export function knowledgeOn({ key }: ProfileField, estateId: string): KnowledgeEntry[] {
  const words = topics[key] ?? []
  return library
    .filter(file => file.estateId === estateId && file.type === 'doc' && isReadable(file))
    .filter(({ text }) => words.some(word => text.includes(word)))
    .map(({ name, text }) => ({ title: name.replace(/\.\w+$/, ''), content: text }))
}

const inAnyOrder = (values: string[]) => [...values].sort().join('\n')
/** Returns a test for customers who gave the same answers, in any order. */
export function answersLike(field: ProfileField, values: string[]) {
  const wantedText = inAnyOrder(values)
  return ({ profile }: Customer) => {
    const answers = answerIn(profile, field).valueStructs!.map(({ value }) => value)
    return wantedText !== '' && inAnyOrder(answers) === wantedText
  }
}

export function pagesOn({ title }: ProfileField, value: string): WebPage[] {
  const about = value || title
  return [
    {
      title: `${about}：本地购房者怎么看`,
      content: `过去一个季度，提到“${about}”的购房者中，多数同时比较了两个以上的项目，学区与地铁仍是首要考虑。`,
      logoName: '楼市观察',
      titleUrl: `https://news.example.com/search?q=${encodeURIComponent(about)}`,
    },
    {
      title: `${title}与成交周期的关系`,
      content: `访谈显示，越早确认${title}，从首访到认购的时间越短，平均相差九天。`,
      logoName: '置业研究',
      titleUrl: `https://research.example.com/topics?name=${encodeURIComponent(title)}`,
    },
    {
      title: `关于${about}的常见问答`,
      content: '整理了十二个客户常问的问题，以及可以当面出示的依据。',
      logoName: '购房问答',
      titleUrl: 'https://qa.example.com/housing',
    },
  ]
}
