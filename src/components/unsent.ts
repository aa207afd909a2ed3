import type { MaybeRefOrGetter } from 'vue'
import { computed, ref, toValue, watch } from 'vue'
import { get, keys, remove, set } from '@/kit/storage'
import { persistPrefix, workplace } from '@/pl-base/utils/storage'

export interface Unsent<T> { read: () => T | undefined, keep: (value: T) => void, drop: () => void }

const keyOf = (about: string) => `${persistPrefix}UNSENT_${workplace()}_${about}`

/** What somebody wrote about one thing, kept on the phone until a server has it: through a refusal, a lost network, the way back and a new start. */
export function unsent<T>(about: string): Unsent<T> {
  const key = keyOf(about)
  return { read: () => get<T>(key), keep: value => set(key, value), drop: () => remove(key) }
}

/** What follows `start` in the names of all that is kept for this user in this project. */
export function unsentAfter(start: string): string[] {
  const from = keyOf(start)
  return keys().filter(key => key.startsWith(from)).map(key => key.slice(from.length))
}

/** The words of a form that is sent by a tap: those that were not sent last time, else the `former` ones. Whoever has sent them empties them. Without anything they are `about`, only the form holds them. */
export function useDraft(about: MaybeRefOrGetter<string>, former = () => '') {
  const kept = computed(() => toValue(about) ? unsent<string>(toValue(about)) : undefined)
  const written = ref('')
  watch(kept, own => written.value = own?.read() ?? former(), { immediate: true, flush: 'sync' })
  const keep = (words: string) => words && words !== former() ? kept.value?.keep(words) : kept.value?.drop()
  return computed({ get: () => written.value, set: words => keep(written.value = words) })
}
