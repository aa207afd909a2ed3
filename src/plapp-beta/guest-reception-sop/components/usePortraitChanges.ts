import type { Correction, PortraitChange } from '@/api/assessmentMeeting'
import { ref, shallowRef } from 'vue'
import { fetchSopACorrectionApi, fetchSopAIgnoredApi, fetchSopNeedFieldApi, fetchSopPopIgnoredApi } from '@/api/assessmentMeeting'
import { succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'

/** Facts from a meeting that differ from the customer book. Each time the meeting's record opens, the app points them out, until somebody chooses to ignore them. */
export function usePortraitChanges(sopId: string) {
  const coverFields = shallowRef<PortraitChange[]>([])
  const visible = ref(false)

  async function read() {
    const reply = await fetchSopNeedFieldApi({ sopId })
    if (succeeded(reply))
      coverFields.value = reply.data ?? []
  }
  async function showOnce() {
    const reply = await fetchSopPopIgnoredApi({ sopId })
    if (succeeded(reply) && reply.data && coverFields.value.length)
      visible.value = true
  }

  async function convert(fields: Correction[]) {
    const shown = new Map(coverFields.value.map(({ fieldId, oldFieldValue }) => [fieldId, oldFieldValue]))
    await read()
    // A colleague has changed the customer book since the list was read, and the user has not seen that yet.
    if (coverFields.value.some(({ fieldId, oldFieldValue }) => shown.get(fieldId) !== oldFieldValue)) {
      toast('画像变动已更新，请重新查看')
      return false
    }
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
  return { coverFields, visible, read, showOnce, convert, ignore }
}
