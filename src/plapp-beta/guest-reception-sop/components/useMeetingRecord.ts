import type { MeetingRecord } from '@/api/assessmentMeeting'
import { computed, shallowRef } from 'vue'
import { fetchSopDetailV2Api } from '@/api/assessmentMeeting'
import { succeeded } from '@/api/endpoint'
import { repeatWhile } from '@/components/repeatWhile'
import { usePortraitChanges } from './usePortraitChanges'

const POLL_MS = 20000
const WRITTEN = 2

/** The record that the model writes about a meeting, and the changes that it has found for the customer book. Asks again until the record is written. */
export function useMeetingRecord(sopId: string) {
  const record = shallowRef<MeetingRecord>()
  /** Why there is nothing to show, as long as there is no record. */
  const failure = shallowRef<object>()
  const changes = usePortraitChanges(sopId)
  const isAwaited = computed(() => record.value !== undefined && record.value.status < WRITTEN)

  async function load() {
    const reply = await fetchSopDetailV2Api({ sopId })
    const newRecord = succeeded(reply) ? reply.data : undefined
    if (!newRecord) {
      failure.value = succeeded(reply) ? { ...reply, msg: '暂无盘客记录' } : reply
      return
    }
    if (newRecord.status >= WRITTEN)
      await changes.read()
    record.value = newRecord
    if (newRecord.status >= WRITTEN)
      changes.showOnce()
  }

  // A failed request does not end the waiting.
  repeatWhile(() => isAwaited.value, load, POLL_MS)

  return { record, failure, isAwaited, changes, load }
}
