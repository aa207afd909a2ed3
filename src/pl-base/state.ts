import type { Menu } from './session/menuTable'
import type { PendingNotice } from './session/waiting'
import { reactive } from 'vue'

export interface EnteredPage { query: Record<string, string>, fullPath: string, path: string }

/** What pages share while the app runs; nothing of it outlives the process. */
export const state = reactive({
  appShow: true,
  /** The last page entered, of the sister app's pages and of all others. */
  locationBackPage: {} as { cvn?: EnteredPage, ftr?: EnteredPage },
  hasLaunchSwitchEstate: false,
  /** What the login forms show. */
  account: '',
  barActiveId: '',
  loginedStatus: false,
  syncDone: false,
  imKicked: false,
  menus: [] as Menu[],
  menuDot: {} as Record<string, boolean>,
  pendingNotice: null as PendingNotice | null,
})
