import { service } from './endpoint'

export interface Update {
  version: string
  title: string
  notes: string
  /** The web address where the user can get the new version. */
  url: string
  /** The app does not show this update to the user. */
  is_silently: boolean
}

/** The newest version, if it is newer than the one named. Sent without the request core. */
export const getUpdate = service('').get<{ version: string, platform: 'ios' | 'android' | 'web' }, Update | null>('/upgrade/latest', { token: false })
