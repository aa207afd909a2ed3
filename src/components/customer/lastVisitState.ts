import type { Component } from 'vue'
import type { CustomerRow } from '@/api/customer'
import { IconAlertCircle, IconHeadphones, IconRefresh, IconWaveform } from '@tabler/icons-vue'

interface LastVisitState { icon: Component, colour: string, text: string }

/** The state of the customer's newest visit. If the list does not show its duration, it does not show the state of its recording either. */
export function lastVisitState({ customerStatus, lastVisit }: CustomerRow, showsDuration: boolean): LastVisitState | undefined {
  const duration = lastVisit?.visitDuration ?? 0
  if (customerStatus === 'IN_SERVICE')
    return { icon: IconHeadphones, colour: 'text-danger', text: '接待中' }
  if (customerStatus === 'IN_SYNC')
    return { icon: IconRefresh, colour: 'text-hit', text: '同步中' }
  if (!showsDuration)
    return
  if (duration > 0)
    return { icon: IconWaveform, colour: 'text-warn', text: `${Math.trunc(duration / 60000)}分钟` }
  return { icon: IconAlertCircle, colour: 'text-note', text: '无录音' }
}
