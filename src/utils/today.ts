import { shallowRef } from 'vue'
import { startOfDay } from './date'

const day = shallowRef(startOfDay())

/** Use this for texts such as "今天". Pages then update these texts when a new day begins. */
export function startOfToday(): number {
  void day.value
  return startOfDay()
}

export const refreshToday = () => day.value = startOfDay()
