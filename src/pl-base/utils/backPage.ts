import type { EnteredPage } from '../state'
import { LOGIN_PAGE, PASSWORD_PAGE } from '../session/leave'
import { state } from '../state'

const SISTER_AREAS = ['plapp-cvn', 'plapp-marketing', 'plapp-reception', 'Corvane']

/** Remembers the page that was opened last, separately for the sister app's pages (`cvn`) and all others (`ftr`). Without a path, both are forgotten. */
export function setLocationBackPage({ path, query = {}, fullPath = '' }: Partial<EnteredPage> = {}): void {
  if (!path)
    state.locationBackPage = {}
  if (!path || [LOGIN_PAGE, PASSWORD_PAGE].includes(path))
    return
  const area = SISTER_AREAS.includes(path.split('/')[1]!) ? 'cvn' : 'ftr'
  state.locationBackPage = { ...state.locationBackPage, [area]: { path, query, fullPath } }
}

/** Returns a copy, which the caller can change. */
export const getLocationBackPage = (): typeof state.locationBackPage => JSON.parse(JSON.stringify(state.locationBackPage))
