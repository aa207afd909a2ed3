import type { Question, useCheckTable } from './useCheckTable'
import type { Fault } from '@/utils/answers'
import { ref } from 'vue'
import { toast, withLoading } from '@/kit/feedback'
import { useOnTop } from '@/kit/pages'

interface Submission extends Pick<ReturnType<typeof useCheckTable>, 'findFault' | 'submit'> {
  isClosed: () => boolean
  /** Leads to the question that keeps the table from being sent. */
  point: (question: Question) => void
  taken: () => Promise<unknown>
}

const faults: Record<Fault, (question: Question) => string> = {
  other: () => '其他选项内容不能为空',
  missing: ({ title }) => `${title}不能为空`,
  number: ({ title }) => `${title}请输入正整数或两位小数`,
}

/** Sends a table once, if its answers are whole. */
export function useSubmission({ findFault, submit, isClosed, point, taken }: Submission) {
  const isSubmitting = ref(false)
  const onTop = useOnTop()

  async function submitFields(): Promise<void> {
    if (isClosed() || isSubmitting.value)
      return
    const found = findFault()
    if (found) {
      point(found.question)
      return toast(faults[found.fault](found.question))
    }
    isSubmitting.value = true
    if (await withLoading(submit(), { title: '提交中...', mask: true }).finally(() => isSubmitting.value = false))
      await onTop(taken)
  }
  return { isSubmitting, submitFields }
}
