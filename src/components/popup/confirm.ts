import { shallowRef } from 'vue'
import { overlay } from '@/kit/overlays'
import { beforeJump } from '@/kit/pages'

export interface Question {
  title?: string
  text?: string
  /** An empty text leaves the button out. */
  cancelText?: string
  confirmText?: string
  confirmKind?: 'primary' | 'danger'
}

export const asked = shallowRef<{ question: Question, answer: (agreed: boolean) => void } | null>(null)

const placeHost = overlay(() => import('./ConfirmHost.vue'))

/** Asks before something is done: `if (await confirm({ text: '是否删除？' }))`. Leaving the page is a no. */
export async function confirm(question: Question): Promise<boolean> {
  await placeHost()
  asked.value?.answer(false)
  return new Promise((resolve) => {
    const answer = (agreed: boolean) => {
      asked.value = null
      resolve(agreed)
    }
    asked.value = { question, answer }
  })
}

beforeJump(() => asked.value?.answer(false))
