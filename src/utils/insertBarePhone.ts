import { verifyPhone } from './verify'

/** For fields that take phone numbers. Phones copy and fill in a number with its country's code and invisible characters. The field gets only its digits: the rest may not fit, and no search would find it. */
export function insertBarePhone(event: InputEvent): void {
  const digits = event.data?.replace(/[^\p{L}\d]/gu, '').replace(/^(?:00)?86/, '') ?? ''
  if (digits === event.data || !verifyPhone(digits) || !event.cancelable)
    return
  event.preventDefault()
  const field = event.target as HTMLInputElement
  field.setRangeText(digits, field.selectionStart!, field.selectionEnd!, 'end')
  field.dispatchEvent(new Event('input', { bubbles: true }))
}
