/*
 * Turns a customer's profile into the texts of the detail page: tags under headings, a description
 * whose lines can be hidden, a short sketch and a history of changes. One table of headings and
 * labels drives the tags, the description and the history, so a field added there appears in all
 * three, while the sketch names its fields by itself. Only the hidden lines are state kept here.
 */
import type { Customer } from './customers'
import type { Change, CopyField, PortraitClass } from '@/api/customerDetail'
import { visitStatusEnum } from '@/utils/labels/visit'
import { clock } from '../texts'
import { commentsOn } from './comments'
import { visitsBy } from './customerVisits'

type ProfileField = keyof Customer['profile']

const classes: Record<string, Partial<Record<ProfileField, string>>> = {
  购房需求: { purpose: '购房目的', rooms: '意向户型', budget: '购房预算', concerns: '客户关注点' },
  客户背景: { home: '现住地', work: '工作地', family: '家庭结构', bought: '置业次数' },
}
/**
 * Flattens the headings into one map from field to label; the order of the table becomes the order
 * of the lines in `descriptionOf`.
 */
const labels = Object.assign({}, ...Object.values(classes)) as Record<ProfileField, string>
const fields = Object.keys(labels) as ProfileField[]

/** What the model heard, and not the consultant wrote down. */
const heard: ProfileField[] = ['purpose', 'concerns', 'family']

/**
 * Wrapping and flattening lets single values and lists such as `concerns` take the same path.
 */
const valueOf = ({ profile }: Customer, field: ProfileField) => [profile[field]].flat().join('、')

export function portraitOf(customer: Customer): PortraitClass[] {
  return Object.entries(classes).map(([name, own]) => ({
    name,
    tags: Object.entries(own).map(([field, tagName]) => ({
      fieldId: field,
      tagName,
      tagValue: valueOf(customer, field as ProfileField),
      tags: heard.includes(field as ProfileField) ? [2] : [],
      hasComment: commentsOn(customer.id, field).length > 0,
    })),
  }))
}

/** Lines that the consultant left out of the description. */
export const hiddenFields = new Set<string>()

export function descriptionOf(customer: Customer): CopyField[] {
  const line = (fieldCode: string, fieldName: string, fieldValue: string): CopyField => {
    // `hiddenFields` must hold ids built in just this way, customer first. A hidden line is still
    // returned, with `hasShow` 0.
    const id = `${customer.id}-${fieldCode}`
    return { id, fieldCode, fieldName, fieldValue, hasShow: Number(!hiddenFields.has(id)) }
  }
  return [line('name', '客户姓名', customer.name), ...fields.map(field => line(field, labels[field], valueOf(customer, field)))]
}

/** The model's portrait, one line for each heading. */
export function sketchOf({ profile, name }: Customer): string {
  // `concerns` needs at least one entry, because the last line builds its advice on the first.
  const { purpose, rooms, budget, concerns, home, work, family, bought } = profile
  return [
    `客户背景：${name}，${family}，现住${home}，在${work}上班，${bought}`,
    `购房需求：以${purpose}为主，倾向${rooms}，预算${budget}`,
    `关注重点：${concerns.join('、')}，接待中多次主动问起`,
    `跟进建议：下次到访先讲清${concerns[0]}，再结合预算推荐合适楼层`,
  ].join('\n')
}

/** What the first recording taught about the customer, then each later visit; the newest first. */
export function changesOf(customer: Customer): Change[] {
  // Relies on `visitsBy` giving the oldest visit first: index 0 is the one that teaches the
  // fields, and the reversal at the end puts the newest on top.
  return visitsBy(customer).flatMap((visit, at): Change[] => {
    const change = (trace: string, tagDesc: string) => ({ trace, createTime: clock(visit.endTime), tagDesc })
    // Shows today's profile values under the first visit's end time. A customer with `dizevId` and
    // two visits gets 2 + 8 = 10 entries.
    const learned = at || !customer.dizevId ? [] : fields.map(field => change('dizev', `${labels[field]}更新为“${valueOf(customer, field)}”`))
    return [change('zevovoz', `来访阶段更新为“${visitStatusEnum[visit.order]}”`), ...learned]
  }).reverse()
}
