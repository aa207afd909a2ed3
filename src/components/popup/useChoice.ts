import type { Ref } from 'vue'
import { ignoreSecondTap } from '@/kit/taps'
import { useLockedAction } from '../useLockedAction'

interface Owner {
  /** The page closes the popup itself. */
  stays: boolean
  onCancel?: () => unknown
  onConfirm?: () => unknown
}

/** For popups with two buttons. Returns the function to call for a tap on either button. */
export function useChoice(visible: Ref<boolean>, owner: () => Owner) {
  const actions = {
    cancel: useLockedAction(() => owner().onCancel),
    confirm: useLockedAction(() => owner().onConfirm),
  }
  return (how: keyof typeof actions): Promise<void> => {
    ignoreSecondTap()
    if (!owner().stays)
      visible.value = false
    return actions[how]()
  }
}
