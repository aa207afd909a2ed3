import { state } from '../state'
import { getAccountSync } from '../utils/storage'
import { formatPhone } from '../utils/tools'

/** What was typed on another login form, else who signed in last. */
export function getLocalAccount(format = false): string {
  const stored = getAccountSync()
  state.account ||= format ? formatPhone(stored) : stored
  return state.account
}
