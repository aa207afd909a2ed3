import { service } from './endpoint'

export interface Update {
  version: string
  title: string
  notes: string
  /** Where the new version is to be had. */
  url: string
  /** Applied without asking. */
  is_silently: boolean
}

/** The newest version, if it is newer than the one named. */
export const getUpdate = service('').whole.get<{ version: string, platform: string }, Update | null>('/upgrade/latest', { token: false, toast: 'none' })
