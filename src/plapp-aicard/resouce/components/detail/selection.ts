import { computed, reactive, ref } from 'vue'
import { onBackPress } from '@/kit/pages'

/** The indexes of the first and the last chosen sentence. */
export type Range = [first: number, last: number] | undefined

/** A tap outside the range extends it to the tapped sentence. A tap inside ends the range before that sentence; a tap on the first sentence removes only that one. */
export function toggleSentence(range: Range, index: number): Range {
  if (!range)
    return [index, index]
  const [first, last] = range
  if (index < first || index > last)
    return [Math.min(first, index), Math.max(last, index)]
  if (first === last)
    return undefined
  return index === first ? [first + 1, last] : [first, index - 1]
}

/** What the user does with the chosen sentences: shares them, or adds them to a script. */
export type Purpose = 'share' | 'market'

export function useSelection(count: () => number) {
  const purpose = ref<Purpose>()
  const range = ref<Range>()
  const isWhole = computed(() => range.value?.[0] === 0 && range.value[1] === count() - 1)
  const end = () => purpose.value = range.value = undefined
  onBackPress(() => {
    end()
    return true
  }, () => Boolean(purpose.value))
  return reactive({
    purpose,
    range,
    isWhole,
    /** If the purpose changes, the chosen sentences stay. */
    start: (wanted: Purpose) => purpose.value = wanted,
    end,
    has: (index: number) => Boolean(range.value && range.value[0] <= index && index <= range.value[1]),
    toggle: (index: number) => range.value = toggleSentence(range.value, index),
    toggleAll: () => range.value = isWhole.value ? undefined : [0, count() - 1],
  })
}

export type Selection = ReturnType<typeof useSelection>
