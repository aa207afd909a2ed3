import { shallowRef } from 'vue'
import { defineOverlay } from '@/kit/overlays'

export interface TalkPoint { speechId: string, hasLabel?: number }

export const lastWordNotice = { title: '提示词不能少于1个', mask: true }

export const openedTalkPoint = shallowRef<TalkPoint>()

const mountEditor = defineOverlay(() => import('./PromptEditor.vue'))

/**
 * Shows the words by which a talk point is recognised. Users with the right to do so can edit them.
 * The event "hidepagecomponent" is sent when the editor opens, "reflashRule" when rules were saved.
 */
export async function openPromptEditor(speechId: string, hasLabel?: number): Promise<void> {
  await mountEditor()
  openedTalkPoint.value = { speechId, hasLabel }
}
