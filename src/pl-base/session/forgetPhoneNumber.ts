import { state } from '../state'
import { setAccountSync, setDelMoreCountSync } from '../utils/storage'
import { endSession } from './leave'

/** The account has a new phone number, or is gone: nothing on this phone remembers it by the old one. */
export async function forgetPhoneNumber(replacement = ''): Promise<void> {
  setDelMoreCountSync(0)
  setAccountSync(replacement)
  state.account = ''
  await endSession(true)
}
