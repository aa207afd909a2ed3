import { computed, ref } from 'vue'

/** `status` 0: the highest first, 1: the lowest first. Rows without a rate come last. */
export function sortByRate<Row>(rows: Row[], rateOf: (row: Row) => number | undefined, status: number): Row[] {
  const [direction, missing] = status ? [1, Infinity] : [-1, -Infinity]
  const placeOf = (row: Row) => rateOf(row) ?? missing
  return [...rows].sort((a, b) => direction * (placeOf(a) - placeOf(b)))
}

/** Sorts rows by their rate, in the order that the user has chosen. */
export function useSorted<Row>(rows: () => Row[], rateOf: (row: Row) => number, first = 0) {
  const sortStatus = ref(first)
  const sorted = computed(() => sortByRate(rows(), rateOf, sortStatus.value))
  return { sortStatus, sorted }
}
