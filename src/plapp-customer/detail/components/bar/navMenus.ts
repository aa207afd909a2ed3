/** An entry of the bar at the foot of the page. `hidden`: it is listed behind "更多". */
export interface NavPlace { type: NavType, hidden?: boolean }

export type NavType
  = | 'portrait' | 'lyrics' | 'remark' | 'plate' | 'bind' | 'check' | 'visiting'
    | 'corvane-follow-up' | 'corvane-edit' | 'reception-pro'

export interface NavRights {
  hasModel: boolean
  isConsultant: boolean
  isManager: boolean
  /** May lead meetings about customers (盘客). */
  hasSop: boolean
  /** Works with the sister app. */
  hasSisterApp: boolean
}

export const ON_BAR = 5
const usual: NavType[] = ['portrait', 'lyrics', 'remark', 'plate', 'bind', 'check']
const defaults: NavPlace[] = [...usual.map(type => ({ type })), { type: 'visiting', hidden: true }]

/** The user's own arrangement, or else the default one. The user's rights add some entries and remove others. */
export function arrangeNav(stored: NavPlace[] | undefined, rights: NavRights): NavPlace[] {
  const { hasModel, isConsultant, isManager, hasSop, hasSisterApp } = rights
  const places = (stored ?? defaults).filter(({ type }) => hasModel || type !== 'lyrics').map(place => ({ ...place }))
  const add = (type: NavType, at: number) => places.some(place => place.type === type) || places.splice(at, 0, { type })

  // The user may have arranged the bar before the company had the model.
  if (hasModel)
    add('lyrics', 1)
  if (isConsultant && hasSisterApp) {
    places.filter(({ type }) => type === 'plate' || type === 'bind').forEach(place => place.hidden = true)
    add('corvane-follow-up', 2)
    add('corvane-edit', 3)
  }
  if (hasSop && (isManager || !isConsultant))
    add('reception-pro', 2)

  let shown = 0
  return places.map(place => ({ ...place, hidden: place.hidden || ++shown > ON_BAR }))
}
