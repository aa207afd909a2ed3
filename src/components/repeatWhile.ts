import { watch } from 'vue'

/** Calls `work` every `ms` while `isNeeded` returns true, the first time after `ms`. If `work` returns false, it pauses until it is needed anew. */
export function repeatWhile(isNeeded: () => boolean, work: () => unknown, ms: number): void {
  watch(isNeeded, (needed, _, onCleanup) => {
    if (!needed)
      return
    const timer = setInterval(async () => await work() === false && clearInterval(timer), ms)
    onCleanup(() => clearInterval(timer))
  }, { immediate: true })
}
