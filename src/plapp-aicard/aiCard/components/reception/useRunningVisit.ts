import type { Stay } from './stay'
import type { RunningVisit } from '@/api/visitManager'
import { computed, onScopeDispose, reactive, ref } from 'vue'
import { succeeded } from '@/api/endpoint'
import { visitAudioRunning } from '@/api/visitManager'
import { toTime } from '@/utils/date'
import { duration } from '@/utils/duration'

/** While the server still starts or ends a reception it is asked again, after so many ms. */
const AGAIN = 5000

interface View {
  /** 1 idle, 2 receiving, 5 could not start, 6 could not end. */
  reception: 1 | 2 | 5 | 6
  mayEnd?: boolean
  busy?: boolean
}

/** What the server's status of a reception means on the card. */
const views: Record<RunningVisit['serviceStatus'], View> = {
  1: { reception: 2, mayEnd: true, busy: false },
  2: { reception: 1, mayEnd: true, busy: false },
  3: { reception: 2, mayEnd: false, busy: false },
  4: { reception: 2, busy: true },
  5: { reception: 5, mayEnd: true, busy: false },
  6: { reception: 6, mayEnd: true, busy: false },
}

const idle = { reception: 1 as View['reception'], mayEnd: false, busy: false, runningId: '', since: 0 }

/** The reception as the server sees it, and how long it has been running. */
export function useRunningVisit({ here }: Stay) {
  const state = reactive({ ...idle })
  let timer: ReturnType<typeof setTimeout>

  const now = ref(Date.now())
  const clock = setInterval(() => now.value = Date.now(), 1000)
  onScopeDispose(() => clearInterval(clock))
  const visitDuration = computed(() => state.since ? duration(now.value - state.since, 'clock') : '')

  function show({ id, serviceStatus, startVisitTime }: RunningVisit): void {
    Object.assign(state, views[serviceStatus])
    if ([5, 6].includes(serviceStatus))
      state.runningId = id
    state.since = [1, 4, 6].includes(serviceStatus) ? toTime(startVisitTime || Date.now()) : 0
  }

  /** Gives the status; 2 when no reception runs. */
  async function read(): Promise<RunningVisit['serviceStatus'] | undefined> {
    clearTimeout(timer)
    const reply = await here(visitAudioRunning())
    if (!succeeded(reply))
      return
    const visit = reply.data ?? { id: '', serviceStatus: 2 }
    show(visit)
    if ([3, 4].includes(visit.serviceStatus))
      timer = setTimeout(read, AGAIN)
    return visit.serviceStatus
  }

  /** After a refusal: the server may know more about it. */
  async function readFailure(): Promise<void> {
    const { data } = await here(visitAudioRunning())
    if (data && [5, 6].includes(data.serviceStatus))
      show(data)
  }

  function leave(): void {
    clearTimeout(timer)
    Object.assign(state, idle)
  }

  return { state, visitDuration, read, readFailure, leave }
}

export type RunningVisitState = ReturnType<typeof useRunningVisit>
