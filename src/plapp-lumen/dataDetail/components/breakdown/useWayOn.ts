import type { People } from '../handOver'
import type { BreakdownKind, Target } from './kind'
import type { useBreakdown } from './useBreakdown'
import { ref } from 'vue'
import { toast } from '@/kit/feedback'
import { openAssessments, openCustomers, openRecordings } from '../handOver'

/** From a figure to what it counts. Before the customer book opens, the user is told what to expect there. */
export function useWayOn({ opens }: BreakdownKind, { scope, key, config, people: ranked }: Pick<ReturnType<typeof useBreakdown>, 'scope' | 'key' | 'config' | 'people'>) {
  const asking = ref(false)
  let submit = async () => {}

  /** Consultants see their own figures alone, but their lists also hold the visits that they helped with. */
  function counted(people: People): People {
    const [only, another] = ranked.data.value?.[key.value] ?? []
    return only && !another ? { ids: [only.userId], names: only.userName } : people
  }

  function go(target: Target, people: People) {
    if ('assessments' in target)
      return openAssessments(scope, counted(people))
    if ('recordings' in target)
      return openRecordings(scope, target.recordings, counted(people))
    submit = () => openCustomers(scope, target.customers, people)
    asking.value = true
  }

  function open(people: People) {
    const target = opens?.(key.value, config.value)
    if (typeof target === 'string')
      toast(target)
    else if (target)
      go(target, people)
  }

  return { asking, open, submit: () => submit() }
}
