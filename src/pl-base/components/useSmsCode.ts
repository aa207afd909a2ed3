import type { CodeTicket } from '@/api/account'
import type { Envelope } from '@/api/endpoint'
import { computed, onScopeDispose, ref } from 'vue'
import { toast, withLoading } from '@/kit/feedback'

const WAIT = 60

/** Asks for an SMS code and counts down until the next may be asked for. */
export function useSmsCode(request: () => Promise<Envelope<CodeTicket>>) {
  const left = ref(WAIT)
  const sending = ref(false)
  /** What the server gave for the code; it goes back with what the user types. */
  const ticket = ref('')
  let timer: ReturnType<typeof setInterval> | undefined

  const waiting = computed(() => left.value < WAIT)
  const text = computed(() => waiting.value ? `${left.value}s 后重新获取` : '获取验证码')

  function stop() {
    clearInterval(timer)
    left.value = WAIT
  }

  function tick() {
    if (left.value <= 1)
      stop()
    else
      left.value--
  }

  async function send() {
    if (waiting.value || sending.value)
      return
    sending.value = true
    const { code, data } = await withLoading(request)
    sending.value = false
    // The number 0 means something else here: only the text counts.
    if (code !== '0')
      return
    tick()
    timer = setInterval(tick, 1000)
    ticket.value = data?.token ?? ''
    toast('验证码发送成功')
  }

  onScopeDispose(stop)
  return { text, waiting, ticket, send, stop }
}
