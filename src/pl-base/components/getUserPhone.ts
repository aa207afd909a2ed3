import { getUserInfoSync } from '../utils/storage'
import { formatPhone } from '../utils/tools'

/** The signed-in user's number, even if another one was typed into a login form since. */
export const getUserPhone = () => formatPhone(getUserInfoSync().phone ?? '')
