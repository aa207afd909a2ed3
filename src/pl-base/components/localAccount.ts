import { state } from '../state'
import { getAccountSync } from '../utils/storage'

/** What was typed on another login form, else who signed in last. */
export const getLocalAccount = () => state.account || getAccountSync()
