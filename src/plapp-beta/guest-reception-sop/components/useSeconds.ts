import { onScopeDispose, ref } from 'vue'

/** Seconds by the clock, also while the app is out of sight. */
export function useSeconds() {
  const seconds = ref(0)
  let ticker: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(ticker)
  onScopeDispose(stop)

  function start() {
    stop()
    const begun = performance.now()
    seconds.value = 0
    ticker = setInterval(() => seconds.value = Math.floor((performance.now() - begun) / 1000), 1000)
  }
  return { seconds, start, stop }
}
