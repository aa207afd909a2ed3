import type { Ref } from 'vue'
import { dropSecondTap } from '@/kit/taps'
import { useDeed } from '../useDeed'

/** Ends a popup by one of its two buttons; with `stays` its owner closes it. */
export function useChoice(visible: Ref<boolean>, stays: () => boolean) {
  const tell = useDeed<'cancel' | 'confirm'>()
  return (how: 'cancel' | 'confirm'): void => {
    dropSecondTap()
    if (!stays())
      visible.value = false
    tell(how)
  }
}
