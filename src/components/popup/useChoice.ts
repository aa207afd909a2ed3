import type { Ref } from 'vue'

interface Tell { (event: 'cancel'): void, (event: 'confirm'): void }

/** Ends a popup by one of its two buttons; with `stays` its owner closes it. */
export function useChoice(visible: Ref<boolean>, stays: () => boolean, emit: Tell) {
  return (how: 'cancel' | 'confirm'): void => {
    if (!stays())
      visible.value = false
    emit(how as 'cancel')
  }
}
