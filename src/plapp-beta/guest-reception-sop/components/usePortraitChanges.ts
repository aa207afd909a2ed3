import type { Correction, PortraitChange } from '@/api/assessmentMeeting'
import { ref, shallowRef } from 'vue'
import { fetchSopACorrectionApi, fetchSopAIgnoredApi, fetchSopNeedFieldApi, fetchSopPopIgnoredApi } from '@/api/assessmentMeeting'
import { succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'

/** What a meeting says of the customer otherwise than the book, pointed out once. */
export function usePortraitChanges(sopId: string) {
  const coverFields = shallowRef<PortraitChange[]>([])
  const visible = ref(false)

  async function read() {
    const reply = await fetchSopNeedFieldApi({ sopId })
    if (succeeded(reply))
      coverFields.value = reply.data ?? []
  }
  async function pointOut() {
    const reply = await fetchSopPopIgnoredApi({ sopId })
    if (succeeded(reply) && reply.data && coverFields.value.length)
      visible.value = true
  }

  async function convert(fields: Correction[]) {
    const isDone = succeeded(await fetchSopACorrectionApi({ sopId, fields }))
    if (isDone)
      toast('画像已更正')
    read()
    return isDone
  }
  async function ignore() {
    const isDone = succeeded(await fetchSopAIgnoredApi({ sopId }))
    if (isDone)
      toast('忽略成功')
    return isDone
  }
  return { coverFields, visible, read, pointOut, convert, ignore }
}
