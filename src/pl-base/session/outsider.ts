import { getBrowserAddress } from '@/kit/pages/address'
import { splitAddress } from '@/kit/query'
import { isSharedPage } from '@/publicPages'
import { getToken } from '../utils/storage'

/** Whether somebody without a login has opened a shared page by its link. No other page is meant for them. */
export function isOutsider(): boolean {
  const { path, query } = splitAddress(getBrowserAddress())
  return !getToken() && isSharedPage(path, query)
}
