import type { MaybeRefOrGetter } from 'vue'
import { computed, ref, toValue, watch } from 'vue'
import { get, keys, remove, set } from '@/kit/storage'
import { getWriterKey, persistPrefix } from '@/pl-base/utils/storage'

export interface Unsent<T> { read: () => T | undefined, keep: (value: T) => void, drop: () => void }

const keyOf = (about: string) => `${persistPrefix}UNSENT_${getWriterKey()}_${about}`

/** Text that the user has written about one thing. The phone keeps it until the server has saved it, also when the user leaves the page or the app closes. */
export function unsent<T>(about: string): Unsent<T> {
  const key = keyOf(about)
  return { read: () => get<T>(key), keep: value => set(key, value), drop: () => remove(key) }
}

/** Finds all texts of this user and project whose `about` begins with `start`, and returns the rest of each `about`. */
export function unsentAfter(start: string): string[] {
  const from = keyOf(start)
  return keys().filter(key => key.startsWith(from)).map(key => key.slice(from.length))
}

/** The text of a form. It starts with the text that was not sent last time, or else with `former`. The form has to clear it after sending. If `about` is empty, the phone does not keep the text. */
export function useDraft(about: MaybeRefOrGetter<string>, former = () => '') {
  const kept = computed(() => toValue(about) ? unsent<string>(toValue(about)) : undefined)
  const written = ref('')
  watch(kept, own => written.value = own?.read() ?? former(), { immediate: true, flush: 'sync' })
  function write(words: string) {
    if (words && words !== former())
      kept.value?.keep(words)
    // The same form may be open on a second page with newer words, so only its own words are dropped.
    else if (kept.value?.read() === written.value)
      kept.value.drop()
    written.value = words
  }
  return computed({ get: () => written.value, set: write })
}
