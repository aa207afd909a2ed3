import { state } from '../state'
import { setAccountSync, setDelMoreCountSync } from '../utils/storage'
import { signOut } from './leave'

/** Called when the account has a new phone number or was deleted. Removes the old number from this phone, and signs the user out. */
export async function forgetPhoneNumber(replacement = ''): Promise<void> {
  setDelMoreCountSync(0)
  setAccountSync(replacement)
  state.account = ''
  await signOut({ accountChanged: true })
}
