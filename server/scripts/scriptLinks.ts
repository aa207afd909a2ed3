import { randomBytes } from 'node:crypto'
import { LimitedMap } from '../core/limitedMap'

/** The part of a script that everybody who has the link may read. */
interface Grant { scriptId: string, tags: number[] }

const grants = new LimitedMap<string, Grant>(10000)
const PAGE = '#/plapp-aicard/marketing/details'

/** Adds a token to a link that shows a script to outsiders. Other links stay as they are. */
export function addReadToken(url: string, mayShare: (scriptId: string) => boolean): string {
  const [page, query] = (URL.canParse(url) ? new URL(url).hash : '').split('?')
  const { type, id = '', tags } = Object.fromEntries(new URLSearchParams(query))
  if (page !== PAGE || type !== 'outside' || !mayShare(id))
    return url
  const token = randomBytes(16).toString('hex')
  grants.set(token, { scriptId: id, tags: (tags ?? '').split(',').filter(Boolean).map(Number) })
  return `${url}&token=${token}`
}

export const grantOf = (token = '') => grants.get(token)
