import type { Ask } from './asUser'
import type { Endpoint } from '@/api/endpoint'
import { visits } from '../visits/visits'

/** 陈婉清, of the first team of her project. */
export const chen = '13600002085'
export const manager = '13600002104'

/** Of hers: what the requests are about. */
export const visit = visits
  .filter(({ userId, estateId }) => userId === '101' && estateId === '501')
  .find(({ recordingIds, special }) => recordingIds.length && !special)!

interface Leave {
  /** Whose request it is: hers, unless said otherwise. */
  by?: string
  /** Who else may send it. Nobody outside the team, unless said otherwise. "anyone" who is signed in writes to what is their own. */
  open?: 'project' | 'anyone' | 'public'
}

export interface Write extends Leave {
  endpoint: Endpoint
  /** A function prepares what the request needs. */
  input: unknown
}

type Prepared<In> = In | ((ask: Ask) => In | Promise<In>)
export function changes<In>(endpoint: Endpoint<In>, input: Prepared<NoInfer<In>>, leave: Leave = {}): Write {
  return { endpoint, input, ...leave }
}

/** These are sent like changes, and only answer. */
export const reads = (...endpoints: Endpoint[]) => endpoints
