import { onScopeDispose, ref } from 'vue'

/** Seconds by the clock: `performance.now` stands still while a phone sleeps. */
export function useSeconds() {
  const seconds = ref(0)
  let ticker: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(ticker)
  onScopeDispose(stop)

  function start() {
    stop()
    const begun = Date.now()
    seconds.value = 0
    ticker = setInterval(() => seconds.value = Math.floor((Date.now() - begun) / 1000), 1000)
  }
  return { seconds, start, stop }
}
