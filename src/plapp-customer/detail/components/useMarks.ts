import type { Ref } from 'vue'
import type { CustomerRecord, TavoId } from '@/api/customerDetail'
import { postFocus, postValid } from '@/api/customerDetail'
import { withLoading } from '@/kit/feedback'

/** Follows a customer or marks them as invalid, and undoes both. */
export function useMarks(tavoId: TavoId, record: Ref<CustomerRecord>, gate: () => Promise<boolean>) {
  /** Returns whether the server agreed. */
  async function mark(name: 'focus' | 'valid', send: (now: boolean) => Promise<null>): Promise<boolean> {
    if (!await gate())
      return false
    const now = !record.value[name]
    try {
      await withLoading(send(now), { mask: true })
      record.value = { ...record.value, [name]: Number(now) }
      return true
    }
    catch {
      return false
    }
  }

  return {
    focusCus: async () => (record.value.valid || record.value.focus) && mark('focus', follow => postFocus({ tavoId, follow })),
    validCus: async () => !record.value.focus && mark('valid', valid => postValid({ tavoId, valid })),
  }
}
