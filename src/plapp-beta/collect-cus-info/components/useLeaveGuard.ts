import type { Ref } from 'vue'
import { ref } from 'vue'
import { confirm } from '@/components/popup/confirm'
import { back, onBackPress } from '@/kit/pages'

/** If the user has opened a question and leaves the page, the app asks once whether to submit the table. It doesn't ask during a submission. */
export function useLeaveGuard(submit: () => Promise<unknown>, isSubmitting: Ref<boolean>) {
  const mayLeave = ref(true)

  async function confirmSubmit() {
    if (await confirm({ title: '暂未提交盘客表', text: '盘客表已修改，暂未提交，是否确认提交', confirmText: '确定' }))
      await submit()
    else
      mayLeave.value = true
  }
  function preventLeave(): boolean {
    const mustAsk = !mayLeave.value && !isSubmitting.value
    if (mustAsk)
      confirmSubmit()
    return mustAsk
  }
  onBackPress(preventLeave)

  return { mayLeave, leave: () => preventLeave() || back() }
}
