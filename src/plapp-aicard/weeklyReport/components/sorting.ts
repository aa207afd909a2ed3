import { computed, ref } from 'vue'

/** Sorts rows by their rate, in the order that the user has chosen. */
export function useSorted<Row>(rows: () => Row[], rateOf: (row: Row) => number, first = 0) {
  const sortStatus = ref(first)
  const sorted = computed(() => [...rows()].sort((a, b) => (sortStatus.value ? 1 : -1) * (rateOf(a) - rateOf(b))))
  return { sortStatus, sorted }
}
