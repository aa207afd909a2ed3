import type { Me } from '../../account/sessions'
import type { PortraitScope } from '@/api/portrait'
import {
  fetchConsultantWithoutAuthApi,
  fetchGraphApi,
  fetchGraphExportApi,
  fetchGraphListApi,
  fetchGraphOther,
  fetchGroupConditionsWithoutAuthApi,
  getGroupSortApi,
  getGroupSortApiNew,
  getGroupSortFirst,
  getUnknownCache,
  graphCommonlyUsed,
  graphIntellijClass,
  setUnknownCache,
  updateGroupSortApi,
  updateSortShowApi,
} from '@/api/portrait'
import { personOf } from '../../account/people'
import { createCsv } from '../../core/csv'
import { saveUpload, uploadUrl } from '../../core/files'
import { answer, answerAnyone, refuse } from '../../core/http'
import { maskedPhone } from '../../core/texts'
import { consultantChoices } from '../../customers/answers/customerGroups'
import { conditionFields, createFieldReader } from '../../customers/customerFields'
import { cacheOf, resolveChoice } from '../choices'
import { distributionOf, drawnFields, headOf, nameOf, othersOf } from '../distributions'
import { arrangementOf } from '../portraitCards'
import { topicsIn } from '../topics'

/** The page draws this many fields as charts. Of the others, it shows only the count at first. */
const DEFAULT_LIMIT = 6

answer(getUnknownCache, (_, me) => arrangementOf(me).unknown)
answer(setUnknownCache, ({ status }, me) => {
  arrangementOf(me).unknown = Number(status === '1')
  return null
})

// ── Figures, for everybody who has the key ──────────────────────────────────

function questionOf({ key, tempCondition, unknownSwitch }: PortraitScope) {
  const { shows, ...chosen } = resolveChoice(key, tempCondition?.conditions)
  return { ...chosen, withUnknown: unknownSwitch !== 0, fields: drawnFields.filter(({ id }) => shows(id)) }
}

answerAnyone(fetchGraphListApi, (scope) => {
  const { fields, ...question } = questionOf(scope)
  const cards = arrangementOf(cacheOf(scope.key).me).cards.filter(({ hasShow }) => hasShow || fields.length === 1)
  const drawn = cards.flatMap(({ id }) => fields.filter(field => field.id === id))
  return { limit: DEFAULT_LIMIT, graphList: drawn.map(field => ({ id: field.id, ...headOf(question, field) })) }
})

function fieldFor(scope: PortraitScope & { fieldCode?: string }) {
  const { fields, ...question } = questionOf(scope)
  return { question, field: fields.find(({ id }) => id === scope.fieldCode) ?? refuse('画像字段不存在') }
}

answerAnyone(fetchGraphApi, (scope) => {
  const { question, field } = fieldFor(scope)
  return distributionOf(question, field)
})

answerAnyone(fetchGraphOther, (scope) => {
  const { question, field } = fieldFor(scope)
  return othersOf(question, field)
})

answerAnyone(fetchGroupConditionsWithoutAuthApi, ({ key }) => {
  cacheOf(key)
  return { conditions: conditionFields }
})
answerAnyone(fetchConsultantWithoutAuthApi, ({ key }) => consultantChoices(resolveChoice(key).customers))

answerAnyone(graphIntellijClass, ({ key, values }) => {
  cacheOf(key)
  return { classes: topicsIn(values) }
})

// ── Requests that need a login ──────────────────────────────────────────────

answer(fetchGraphExportApi, async (scope, { userId }) => {
  if (cacheOf(scope.key).me.userId !== userId)
    refuse('暂无权限')
  const { question: { customers, conditions, withUnknown }, field } = fieldFor(scope)
  const read = createFieldReader(conditions)
  const rows = customers.flatMap((customer) => {
    const answers = read(customer)(field).map(answer => nameOf(field, answer))
    const consultant = personOf(customer.consultantId)?.name ?? ''
    const row = [customer.name, maskedPhone(customer.phone), consultant, answers.join('、') || '未知']
    return answers.length || withUnknown ? [row] : []
  })
  const table = createCsv([['客户姓名', '客户手机号', '销售顾问', field.title], ...rows])
  return uploadUrl(await saveUpload(table, 'text/csv; charset=utf-8', `/${field.title}.csv`))
})

const cardFor = (me: Me, id: string) => arrangementOf(me).cards.find(card => card.id === id) ?? refuse('画像字段不存在')

answer(getGroupSortFirst, (_, me) => {
  const arrangement = arrangementOf(me)
  const { isNew } = arrangement
  arrangement.isNew = false
  return isNew
})
answer(getGroupSortApiNew, (_, me) => arrangementOf(me).cards)
answer(getGroupSortApi, (_, me) => arrangementOf(me).cards)
answer(updateGroupSortApi, ({ fieldSorts }, me) => {
  const arrangement = arrangementOf(me)
  const moved = fieldSorts.map(({ id }) => cardFor(me, id))
  arrangement.cards = [...new Set([...moved, ...arrangement.cards])]
  return null
})
answer(updateSortShowApi, ({ id, hasShow }, me) => {
  cardFor(me, id).hasShow = hasShow
  return null
})
/** The user wants to see this field among the charts, so its card moves to the front. */
answer(graphCommonlyUsed, ({ id }, me) => {
  const arrangement = arrangementOf(me)
  const card = cardFor(me, id)
  arrangement.cards = [card, ...arrangement.cards.filter(other => other !== card)]
  return null
})
