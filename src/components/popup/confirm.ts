import { createQuestion } from '@/kit/question'

export interface Question {
  title?: string
  text?: string
  /** An empty text leaves the button out. */
  cancelText?: string
  confirmText?: string
  confirmKind?: 'primary' | 'danger'
  /** False: a tap outside the dialog does not close it. */
  maskClick?: boolean
}

/** Asks before something is done: `if (await confirm({ text: '是否删除？' }))`. Leaving the page is a no. */
export const { ask: confirm, question, open, answer } = createQuestion<Question, boolean>(() => import('./ConfirmHost.vue'), false)
