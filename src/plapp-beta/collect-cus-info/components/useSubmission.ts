import type { Question, useCheckTable } from './useCheckTable'
import type { AnswerError } from '@/utils/answers'
import { ref } from 'vue'
import { toast, withLoading } from '@/kit/feedback'
import { useOnTop } from '@/kit/pages'

interface Submission extends Pick<ReturnType<typeof useCheckTable>, 'mergeUpdates' | 'findFault' | 'submit'> {
  isClosed: () => boolean
  /** Selects the question that keeps the table from being submitted. */
  showQuestion: (question: Question) => void
  onSubmitted: () => Promise<unknown>
}

const faults: Record<AnswerError, (question: Question) => string> = {
  other: () => '其他选项内容不能为空',
  missing: ({ title }) => `${title}不能为空`,
  number: ({ title }) => `${title}请输入正整数或两位小数`,
}

/** Submits a table once, if its answers are complete. */
export function useSubmission({ mergeUpdates, findFault, submit, isClosed, showQuestion, onSubmitted }: Submission) {
  const isSubmitting = ref(false)
  const onTop = useOnTop()

  /** Returns the first fault or, without any, whether the server has accepted the table. A colleague may have given a missing answer, so missing answers are checked only after `mergeUpdates`. */
  async function send() {
    const firstFault = findFault()
    if (firstFault && firstFault.fault !== 'missing')
      return firstFault
    await mergeUpdates()
    return findFault() ?? submit()
  }

  function showFault({ question, fault }: NonNullable<ReturnType<typeof findFault>>) {
    showQuestion(question)
    toast(faults[fault](question))
  }

  async function submitFields(): Promise<void> {
    if (isClosed() || isSubmitting.value)
      return
    isSubmitting.value = true
    const sent = withLoading(send, { title: '提交中...', mask: true }).catch(() => false as const)
    const outcome = await sent.finally(() => isSubmitting.value = false)
    if (outcome === true)
      await onTop(onSubmitted)
    else if (outcome)
      showFault(outcome)
  }
  return { isSubmitting, submitFields }
}
