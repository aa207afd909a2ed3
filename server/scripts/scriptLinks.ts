import { randomBytes } from 'node:crypto'
import { LimitedMap } from '../core/limitedMap'

/** Lets whoever has the link read what its sharer chose of a script, and nothing else. */
interface Grant { scriptId: string, tags: number[] }

const grants = new LimitedMap<string, Grant>(10000)
const PAGE = '#/plapp-aicard/marketing/details'

/** Puts a token into a link that shows a script to outsiders; other links stay as they are. */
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
