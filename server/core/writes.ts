import type { Ask } from './asUser'
import type { Endpoint } from '@/api/endpoint'
import { visits } from '../visits/visits'

/** 陈婉清, of the first team of her project. */
export const chen = '13600002085'
export const manager = '13600002104'

/** One of 陈婉清's visits, for the requests that are about a visit. */
export const visit = visits
  .filter(({ userId, estateId }) => userId === '101' && estateId === '501')
  .find(({ recordingIds, special }) => recordingIds.length && !special)!

interface Permission {
  /** The phone number of the user who may send the request; 陈婉清, if left out. */
  by?: string
  /** Who else may send it: the project's staff, every signed-in user (who then changes only their own things), or everybody. If left out, only the team. */
  open?: 'project' | 'anyone' | 'public'
}

export interface Write extends Permission {
  endpoint: Endpoint
  /** A function prepares what the request needs, so that no request relies on the ones before it. */
  input: unknown
}

type Prepared<In> = In | ((ask: Ask) => In | Promise<In>)
export function changes<In>(endpoint: Endpoint<In>, input: Prepared<NoInfer<In>>, permission: Permission = {}): Write {
  return { endpoint, input, ...permission }
}

/** Endpoints that look like changes, for example because they use POST, but only read. */
export const reads = (...endpoints: Endpoint[]) => endpoints
