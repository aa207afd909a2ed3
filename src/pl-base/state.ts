import type { PendingNotice } from './links/noticeTarget'
import type { Menu } from './menus/menuTable'
import { reactive } from 'vue'

export interface EnteredPage { query: Record<string, string>, fullPath: string, path: string }

/** Data that pages share while the app runs. It is lost when the app ends. */
export const state = reactive({
  appShow: true,
  /** The page that was opened last: `cvn` among the sister app's pages, `ftr` among all others. */
  locationBackPage: {} as { cvn?: EnteredPage, ftr?: EnteredPage },
  hasLaunchSwitchEstate: false,
  /** The account that was typed into a login form. */
  account: '',
  barActiveId: '',
  loginedStatus: false,
  syncDone: false,
  imKicked: false,
  menus: [] as Menu[],
  menuDot: {} as Record<string, boolean>,
  pendingNotice: null as PendingNotice | null,
})
