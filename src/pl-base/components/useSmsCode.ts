import type { CodeTicket } from '@/api/account'
import type { Envelope } from '@/api/endpoint'
import { computed, onScopeDispose, reactive, ref } from 'vue'
import { toast, withLoading } from '@/kit/feedback'
import { verifyPhone, withoutBlanks } from '@/utils/verify'

const WAIT = 60

/** Asks for an SMS code to the number typed, counts down until the next may be asked for, and hands in what the user makes of it. */
export function useSmsCode(typed: () => string, request: (phone: string) => Promise<Envelope<CodeTicket | null>>) {
  const phone = computed(() => withoutBlanks(typed()))
  const left = ref(WAIT)
  let sending = false
  let timer: ReturnType<typeof setInterval> | undefined

  const sms = reactive({
    phone,
    valid: computed(() => verifyPhone(phone.value)),
    waiting: computed(() => left.value < WAIT),
    text: computed(() => left.value < WAIT ? `${left.value}s 后重新获取` : '获取验证码'),
    /** What the server gave for the code; it goes back with what the user types. */
    ticket: '',
    confirming: false,
    send,
    confirm,
    stop,
  })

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
    if (sms.waiting || sending)
      return
    if (!sms.valid)
      return toast('手机号格式错误')
    sending = true
    const { code, data } = await withLoading(request(phone.value))
    sending = false
    // The number 0 means something else here: only the text counts.
    if (code !== '0')
      return
    tick()
    timer = setInterval(tick, 1000)
    sms.ticket = data?.token ?? sms.ticket
    toast('验证码发送成功')
  }

  /** A refusal has been shown by the request core; the form stays as it is. */
  async function confirm(run: (ticket: string) => Promise<unknown>) {
    if (!sms.ticket)
      return toast('请先发送验证码')
    sms.confirming = true
    await run(sms.ticket).catch(() => {})
    sms.confirming = false
  }

  onScopeDispose(stop)
  return sms
}
