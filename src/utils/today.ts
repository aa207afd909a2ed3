import { shallowRef } from 'vue'
import { startOfDay } from './date'

const day = shallowRef(startOfDay())

/** Call this for texts such as "今天". Pages then write them again when a new day begins. */
export function startOfToday(): number {
  void day.value
  return startOfDay()
}

export const refreshToday = () => day.value = startOfDay()
