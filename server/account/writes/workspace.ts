import type { Ask } from '../../core/asUser'
import { cardInfoRemove, cardInfoSave, cardTemplate, feedbackApi, getMethodsApi, lumenFeedback, saveTemplateDetailApi, setTemplateApi, setTemplateUseApi } from '@/api/analyticsMethod'
import { appUserNavCfgUpdate, estateSwitchLog, switchProject } from '@/api/saas'
import { heartBeat, report } from '@/api/track'
import { postStreamInterruptApi } from '@/api/visitVideo'
import { methodology } from '../../analytics/boards'
import { changes, reads } from '../../core/writes'

const anyone = { open: 'anyone' } as const
const templateIn = async (ask: Ask) => (await ask(getMethodsApi))[0]!.templateId
/** A card of the second group: the first group has only one card, and a board with an empty group can't be saved. */
async function cardIn(ask: Ask) {
  const { cardGroupVOList: [, group] } = await ask(cardTemplate, { templateId: await templateIn(ask) })
  return { templateCardId: group!.cardInfoList[0]!.templateCardId! }
}

export default [
  changes(switchProject, { projectId: '502' }, anyone),
  changes(estateSwitchLog, { estateId: '501' }, anyone),
  changes(appUserNavCfgUpdate, { appSortCfgs: [] }, anyone),
  changes(setTemplateUseApi, async ask => ({ templateId: await templateIn(ask), hasUse: 0 as const })),
  changes(saveTemplateDetailApi, async ask => ({ ...await ask(cardTemplate, { templateId: await templateIn(ask) }), templateName: '晨会看板' })),
  changes(cardInfoSave, async ask => ({ ...await cardIn(ask), config: '{}', type: '' })),
  changes(cardInfoRemove, cardIn),
  changes(setTemplateApi, { templateId: methodology.templateId }, anyone),
]

export const reading = reads(heartBeat, report, feedbackApi, lumenFeedback, postStreamInterruptApi)
