import { ref } from 'vue'

/** A popup that its page opens by a call, which also says what its button does. */
export function useBluetoothHelp() {
  const visible = ref(false)
  let start: (() => unknown) | undefined

  return {
    visible,
    onStart: () => start?.(),
    calls: {
      open(options: { onStart?: () => unknown } = {}) {
        start = options.onStart
        visible.value = true
      },
      close: () => void (visible.value = false),
      getPopupOpenStatus: () => visible.value,
    },
  }
}
