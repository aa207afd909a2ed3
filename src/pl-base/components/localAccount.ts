import { state } from '../state'
import { getAccountSync } from '../utils/storage'

/** The account that was typed into another login form, else the one that has signed in last. */
export const getLocalAccount = () => state.account || getAccountSync()
