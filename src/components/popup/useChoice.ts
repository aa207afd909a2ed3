import type { Ref } from 'vue'
import { dropSecondTap } from '@/kit/taps'
import { useDeed } from '../useDeed'

interface Owner {
  /** The page closes the popup itself. */
  stays: boolean
  onCancel?: () => unknown
  onConfirm?: () => unknown
}

/** For popups with two buttons: gives the function that a tap on either of them calls. */
export function useChoice(visible: Ref<boolean>, owner: () => Owner) {
  const deeds = {
    cancel: useDeed(() => owner().onCancel),
    confirm: useDeed(() => owner().onConfirm),
  }
  return (how: keyof typeof deeds): Promise<void> => {
    dropSecondTap()
    if (!owner().stays)
      visible.value = false
    return deeds[how]()
  }
}
