import { shallowRef } from 'vue'
import { startOfDay } from './date'

const day = shallowRef(startOfDay())

/** Texts that name days ask here: on a page they are written anew once the day is over. */
export function startOfToday(): number {
  void day.value
  return startOfDay()
}

export const renewToday = () => day.value = startOfDay()
