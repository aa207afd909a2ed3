import type { CodeTicket } from '@/api/account'
import type { Envelope } from '@/api/endpoint'
import { computed, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { toast, withLoading } from '@/kit/feedback'
import { verifyPhone, withoutBlanks } from '@/utils/verify'

const WAIT_SECONDS = 60

/**
 * Requests an SMS code for the number that the user has typed, counts down until the next one may be requested,
 * and sends the form with the ticket of that code. `proof`: the ticket of an earlier step, used if no new one arrives.
 */
export function useSmsCode(typed: () => string, request: (phone: string) => Promise<Envelope<CodeTicket | null>>, proof = '') {
  const phone = computed(() => withoutBlanks(typed()))
  /** The last code that was sent. It is valid only for the number to which it was sent. */
  const sent = shallowRef({ phone: '', ticket: '' })
  const isSent = computed(() => sent.value.phone === phone.value)
  const secondsLeft = ref(WAIT_SECONDS)
  const waiting = computed(() => isSent.value && secondsLeft.value < WAIT_SECONDS)
  let sending = false
  let timer: ReturnType<typeof setInterval> | undefined
  let since = 0

  const sms = reactive({
    phone,
    valid: computed(() => verifyPhone(phone.value)),
    waiting,
    text: computed(() => waiting.value ? `${secondsLeft.value}s 后重新获取` : '获取验证码'),
    confirming: false,
    send,
    confirm,
    stop,
  })

  function stop() {
    clearInterval(timer)
    secondsLeft.value = WAIT_SECONDS
  }

  /** Uses the clock, because timers stop while the user looks for the SMS in another app. */
  function tick() {
    secondsLeft.value = WAIT_SECONDS - 1 - Math.round((Date.now() - since) / 1000)
    if (secondsLeft.value < 1)
      stop()
  }

  async function send() {
    if (sms.waiting || sending)
      return
    if (!sms.valid)
      return toast('手机号格式错误')
    const to = phone.value
    sending = true
    const { code, data } = await withLoading(request(to))
    sending = false
    // Only the text "0" is a success here. The number 0 is a failure, unlike in most other answers.
    if (code !== '0')
      return
    sent.value = { phone: to, ticket: data?.token ?? proof }
    stop()
    since = Date.now()
    tick()
    timer = setInterval(tick, 1000)
    toast('验证码发送成功')
  }

  /** If the server refuses, the request core shows the reason, and the form stays as it is. */
  async function confirm(run: (ticket: string) => Promise<unknown>) {
    if (sms.confirming)
      return
    if (!isSent.value || !sent.value.ticket)
      return toast('请先发送验证码')
    sms.confirming = true
    await run(sent.value.ticket).catch(() => {})
    sms.confirming = false
  }

  onScopeDispose(stop)
  return sms
}
