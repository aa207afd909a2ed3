import { service } from './endpoint'

/** Sent without the request core: no token, no toast. */
const { get, post } = service('/dc/api/v1')

export const report = post<{ events: Record<string, unknown>[] }, null>('/report', { token: false })
export const heartBeat = get<{ eventIds: string, reportType: number }, null>('/heart-beat', { token: false })
