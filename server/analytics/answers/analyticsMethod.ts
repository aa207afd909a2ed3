import type { Me } from '../../account/sessions'
import type { Template } from '@/api/analyticsMethod'
import {
  cardInfoRemove,
  cardInfoSave,
  cardTemplate,
  feedbackApi,
  getCardDefaultApi,
  getMethodDetailApi,
  getMethodsApi,
  getShareUrlApi,
  lumenFeedback,
  saveTemplateDetailApi,
  setTemplateApi,
  setTemplateUseApi,
} from '@/api/analyticsMethod'
import { formatTime } from '@/utils/date'
import { answer, refuse } from '../../core/http'
import { catalogue, methodology, newTemplate, nextId, templatesOf, withCardIds } from '../boards'

const templateFor = (me: Me, templateId: string) => templatesOf(me).find(template => template.templateId === templateId) ?? refuse('该方法不存在')

/** A user has only one template in use at a time. */
function setActiveTemplate(me: Me, chosen: Template | undefined): void {
  templatesOf(me).forEach(template => template.hasUse = template === chosen)
}

answer(getMethodsApi, (_, me) => templatesOf(me).map(({ picture, cardGroupVOList, ...method }) => method))
answer(cardTemplate, ({ templateId }, me) => templateFor(me, templateId))
answer(getCardDefaultApi, () => catalogue)

answer(saveTemplateDetailApi, ({ templateId, templateName, cardGroupVOList }, me) => {
  const groups = cardGroupVOList.map(withCardIds)
  if (!groups.length || groups.some(({ cardInfoList }) => !cardInfoList.length))
    refuse('分类下数据卡片不能为空')
  const kept = { templateName, cardGroupVOList: groups, updateTime: formatTime() }
  if (templateId)
    Object.assign(templateFor(me, templateId), kept)
  else
    templatesOf(me).push({ templateId: nextId(), hasUse: false, picture: '', ...kept })
  return null
})
answer(setTemplateUseApi, ({ templateId, hasUse }, me) => {
  const template = templateFor(me, templateId)
  setActiveTemplate(me, hasUse ? template : undefined)
  return null
})

function findCard(me: Me, templateCardId: string) {
  for (const group of templatesOf(me).flatMap(({ cardGroupVOList }) => cardGroupVOList)) {
    const card = group.cardInfoList.find(card => card.templateCardId === templateCardId)
    if (card)
      return { group, card }
  }
  return refuse('该卡片不存在')
}
answer(cardInfoSave, ({ templateCardId, config }, me) => {
  findCard(me, templateCardId).card.config = config
  return null
})
answer(cardInfoRemove, ({ templateCardId }, me) => {
  const { group, card } = findCard(me, templateCardId)
  group.cardInfoList = group.cardInfoList.filter(other => other !== card)
  return null
})

answer(getMethodDetailApi, () => methodology)
const isFeatured = ({ picture }: Template) => picture === methodology.picture
answer(setTemplateApi, ({ templateId }, me) => {
  if (templateId !== methodology.templateId)
    refuse('该方法不存在')
  const templates = templatesOf(me)
  // Users who already have this template keep their own version of it.
  if (!templates.some(isFeatured))
    templates.push(newTemplate(methodology.title, methodology.picture))
  setActiveTemplate(me, templates.find(isFeatured))
  return null
})
answer(feedbackApi, () => null)
answer(lumenFeedback, () => null)
answer(getShareUrlApi, () => methodology.wechatCusService)
