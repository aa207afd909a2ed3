import type { MaybeRefOrGetter } from 'vue'
import { computed, ref, toValue, watch } from 'vue'
import { get, remove, set } from '@/kit/storage'
import { persistPrefix, workplace } from '@/pl-base/utils/storage'

export interface Unsent<T> { read: () => T | undefined, keep: (value: T) => void, drop: () => void }

/** What somebody wrote about one thing, kept on the phone until a server has it: through a refusal, a lost network, the way back and a new start. */
export function unsent<T>(about: string): Unsent<T> {
  const key = `${persistPrefix}UNSENT_${workplace()}_${about}`
  return { read: () => get<T>(key), keep: value => set(key, value), drop: () => remove(key) }
}

/** The words of a form that is sent by a tap. Whoever has sent them empties them. Without anything they are `about`, only the form holds them. */
export function useDraft(about: MaybeRefOrGetter<string>) {
  const kept = computed(() => toValue(about) ? unsent<string>(toValue(about)) : undefined)
  const text = ref('')
  watch(kept, own => text.value = own?.read() ?? '', { immediate: true, flush: 'sync' })
  watch(text, words => words ? kept.value?.keep(words) : kept.value?.drop(), { flush: 'sync' })
  return text
}
