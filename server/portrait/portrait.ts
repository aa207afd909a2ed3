import type { ProfileField } from '../customers/customerFields'
import type { Customer } from '../customers/customers'
import type { Change, CopyField, PortraitClass } from '@/api/customerDetail'
import { formatAnswer } from '@/utils/answers'
import { visitStatusEnum } from '@/utils/labels/visit'
import { answerChanges, questionOf } from '../assessment/tableAnswers'
import { formatTimestamp } from '../core/texts'
import { commentsOn } from '../customers/comments'
import { answerOf, profileClasses, profileFields } from '../customers/customerFields'
import { visitsBy, visitStatusOf } from '../customers/customerVisits'

/** The customer's page shows a robot next to answers with this tag. */
const HEARD = 2

function answeredFields(customer: Customer, fields = profileFields) {
  return fields.map(field => ({ ...field, answer: answerOf(customer, field) })).filter(({ answer }) => answer)
}

/** Contains only fields with an answer, so it is empty for a new customer. */
export function portraitOf(customer: Customer): PortraitClass[] {
  return profileClasses.map(({ name, fields }) => ({
    name,
    tags: answeredFields(customer, fields).map(({ id, title, answer, remark, filledBy }) => ({
      fieldId: id,
      tagName: title,
      tagValue: answer,
      remark,
      tags: filledBy.includes('recording') ? [HEARD] : [],
      hasComment: commentsOn(customer.id, id).length > 0,
    })),
  })).filter(({ tags }) => tags.length)
}

/** Lines that the consultant left out of the description. */
export const hiddenFields = new Set<string>()

export function descriptionOf(customer: Customer): CopyField[] {
  const line = (fieldCode: string, fieldName: string, fieldValue: string): CopyField => {
    const id = `${customer.id}-${fieldCode}`
    return { id, fieldCode, fieldName, fieldValue, hasShow: Number(!hiddenFields.has(id)) }
  }
  return [line('name', '客户姓名', customer.name), ...answeredFields(customer).map(({ id, title, answer }) => line(id, title, answer))]
}

/** Until when the model rewrites a customer's portrait, by the customer's id. */
export const rewriting = new Map<string, number>()

/** The model's portrait as text. Headings without known facts are left out. */
export function sketchOf({ profile, name }: Customer): string {
  const { purpose, rooms, budget, concerns, home, work, family, bought } = profile
  const line = (heading: string, ...parts: [fact: string | undefined, words: string][]) => {
    const told = parts.filter(([fact]) => fact).map(([, words]) => words)
    return told.length ? [`${heading}：${told.join('，')}`] : []
  }
  return [
    ...line('客户背景', [family, `${name}，${family}`], [home, `现住${home}`], [work, `在${work}上班`], [bought, bought]),
    ...line('购房需求', [purpose, `购房目的是${purpose}`], [rooms, `倾向${rooms}`], [budget, `预算${budget}`]),
    ...line('关注重点', [concerns[0], `${concerns.join('、')}，接待中多次主动问起`]),
    ...line('跟进建议', [concerns[0], `下次到访先讲清${concerns[0]}，再结合预算推荐合适楼层`]),
  ].join('\n')
}

/** The changes in a customer's portrait, the newest first: all visits, the answers known since the first visit, and all later answers. */
export function changesOf(customer: Customer): Change[] {
  const changes = answerChanges.filter(({ customerId }) => customerId === customer.id)
  const answered = changes.map(({ fieldId, time, after }): Change =>
    ({ trace: 'dizev', createTime: formatTimestamp(time), tagDesc: `${profileFields.find(({ id }) => id === fieldId)!.title}${after ? `更新为“${after}”` : '已清空'}` }))
  const firstAnswer = (field: ProfileField) => {
    const change = changes.find(({ fieldId }) => fieldId === field.id)
    return change ? formatAnswer({ ...questionOf(customer, field), ...change.before }) : answerOf(customer, field)
  }
  const visited = visitsBy(customer).flatMap((visit, at): Change[] => {
    const change = (trace: string, tagDesc: string) => ({ trace, createTime: formatTimestamp(visit.endTime), tagDesc })
    const heard = at || !customer.dizevId ? [] : profileFields.map(field => ({ title: field.title, answer: firstAnswer(field) }))
    const learned = heard.filter(({ answer }) => answer).map(({ title, answer }) => change('dizev', `${title}更新为“${answer}”`))
    return [change('zevovoz', `来访阶段更新为“${visitStatusEnum[visitStatusOf(visit.order)]}”`), ...learned]
  })
  return [...visited, ...answered].sort((a, b) => a.createTime.localeCompare(b.createTime)).reverse()
}
