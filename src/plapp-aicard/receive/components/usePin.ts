import { shallowRef } from 'vue'
import { succeeded } from '@/api/endpoint'
import { cancelVisiteTop, getVisiteTop, visiteTop } from '@/api/virtualVisit'
import { toast } from '@/kit/feedback'
import { appConfig } from '@/pl-base/config'

const page = { path: '/plapp-aicard/receive/index', params: '' }
const entrance = { ...page, type: 'PAGE', name: '开始接待', icon: `${appConfig.oss}/logos/reception.svg` } as const

/** The pinned link to the reception page at the top of the customer book. */
export function usePin() {
  const pin = shallowRef<{ id: string, ifHidden: boolean } | null>()

  async function load(): Promise<void> {
    const reply = await getVisiteTop(page)
    if (succeeded(reply))
      pin.value = reply.data
  }

  /** Reads the pin again even after a failure, so that the menu shows what the server knows. */
  async function set(pinned: boolean): Promise<void> {
    const reply = await (pinned ? visiteTop(entrance) : cancelVisiteTop({ appTopUpId: pin.value!.id }))
    if (succeeded(reply))
      toast({ title: pinned ? '置顶成功' : '取消置顶成功', icon: 'success', duration: 1000 })
    await load()
  }

  return {
    pin,
    load,
    add: () => set(true),
    toggle: () => set(!pin.value || pin.value.ifHidden),
  }
}
