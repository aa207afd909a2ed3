import type { People } from '../openLists'
import type { BreakdownKind, Target } from './kind'
import type { useBreakdown } from './useBreakdown'
import { ref } from 'vue'
import { toast } from '@/kit/feedback'
import { NOT_SUPPORTED_YET, openAssessments, openCustomers, openRecordings } from '../openLists'

/** Opens the list behind a figure. Before the customer book opens, a dialog tells the user what they will find there. */
export function useDrillDown({ getTarget }: BreakdownKind, { scope, key, config, people: ranked }: Pick<ReturnType<typeof useBreakdown>, 'scope' | 'key' | 'config' | 'people'>) {
  const asking = ref(false)
  let submit = async () => {}

  /** A consultant's figures count only their own visits, but the lists also hold visits in which they assisted. So the list is narrowed to the only consultant in the ranking. */
  function narrowPeople(people: People): People {
    const [only, another] = ranked.data.value?.[key.value] ?? []
    return only && !another ? { ids: [only.userId], names: only.userName } : people
  }

  function openTarget(target: Target, people: People) {
    // The lists of visits and tables can't be filtered by customers: they would hold more than the figure counts.
    if (!('customers' in target) && scope.query.value.customerParam)
      return void toast(NOT_SUPPORTED_YET)
    if ('assessments' in target)
      return openAssessments(scope, narrowPeople(people))
    if ('recordings' in target)
      return openRecordings(scope, target.recordings, narrowPeople(people))
    submit = () => openCustomers(scope, target.customers, people)
    asking.value = true
  }

  function open(people: People) {
    const target = getTarget?.(key.value, config.value)
    if (typeof target === 'string')
      toast(target)
    else if (target)
      openTarget(target, people)
  }

  return { asking, open, submit: () => submit() }
}
