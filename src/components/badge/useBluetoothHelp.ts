import { ref } from 'vue'

/** The state of a popup that the page opens with `calls.open`. `onStart` is called when the user taps its button. */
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
