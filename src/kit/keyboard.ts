import { computed, ref } from 'vue'
import { isNative, platform } from './native'
import { waitForPaint } from './pages/motion'

/** 0 while it is closed. */
export const keyboardHeight = ref(0)
/** How much of the page the keyboard covers. On Android it covers nothing, because the system makes the window shorter. */
export const coveredHeight = computed(() => platform === 'android' ? 0 : keyboardHeight.value)
/** How far a page with `keyboard: 'pan'` must move up so that the user sees the focused field. */
export const fieldOverlap = ref(0)

const GAP = 12

/** The text field that has the focus. While the keyboard closes, a button or a sheet may have it instead: the page then stays where it is until the keyboard has gone. */
const getFocusedField = () => document.activeElement?.matches('input, textarea, [contenteditable]') ? document.activeElement : undefined

/** The height of the phone's status bar. The user can neither read nor tap a field that lies under it. */
const statusBarPx = () => Number.parseFloat(getComputedStyle(document.documentElement).getPropertyValue('--status-bar')) || 0

/** How far the field must move up to be above the keyboard. The bottom of its sheet moves above the keyboard, too, as long as the field stays visible. */
function overlapOf(field: Element, keyboardTop: number): number {
  const fieldBox = field.getBoundingClientRect()
  const sheet = field.closest('[aria-modal]')?.getBoundingClientRect()
  return Math.max(fieldBox.bottom + GAP - keyboardTop, sheet ? Math.min(sheet.bottom - keyboardTop, fieldBox.top - GAP - statusBarPx()) : 0)
}

async function setHeight(height: number): Promise<void> {
  keyboardHeight.value = height
  const field = getFocusedField()
  if (!coveredHeight.value)
    fieldOverlap.value = 0
  else if (field)
    // A long field may end far below the window, but the page needs to rise only by the height of the keyboard.
    fieldOverlap.value = Math.min(height, Math.max(0, fieldOverlap.value + overlapOf(field, window.innerHeight - height)))
  // The keyboard may have made the page shorter, so that the field is out of view now.
  await waitForPaint()
  if (keyboardHeight.value)
    getFocusedField()?.scrollIntoView({ block: 'nearest' })
}

export async function watchKeyboard(): Promise<void> {
  document.addEventListener('focusin', () => keyboardHeight.value && setHeight(keyboardHeight.value))
  if (isNative) {
    const { Keyboard } = await import('@capacitor/keyboard')
    Keyboard.addListener('keyboardWillShow', ({ keyboardHeight }) => setHeight(keyboardHeight))
    Keyboard.addListener('keyboardWillHide', () => setHeight(0))
    return
  }
  const view = window.visualViewport
  view?.addEventListener('resize', () => {
    const covered = Math.round(window.innerHeight - view.height * view.scale)
    setHeight(covered > 100 ? covered : 0)
  })
}

export async function hideKeyboard(): Promise<void> {
  const field = getFocusedField()
  if (field instanceof HTMLElement) {
    field.blur()
    // The sheet around the field takes the focus, so that the sheet still receives the Escape and Tab keys.
    field.closest<HTMLElement>('[aria-modal]')?.focus({ preventScroll: true })
  }
  if (isNative)
    await (await import('@capacitor/keyboard')).Keyboard.hide()
}
