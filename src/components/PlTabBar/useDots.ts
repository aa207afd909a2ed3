import type { Menu } from '@/pl-base/menus/menuTable'
import { ref } from 'vue'
import { on } from '@/kit/events'
import { getOtherMenus, MESSAGE_PAGE } from '@/pl-base/menus'
import { moreMenu } from '@/pl-base/menus/menuTable'
import { state } from '@/pl-base/state'
import { logFailure } from '@/pl-base/utils/log'

/** Shared by the tab bars of all pages, so that a new bar shows its dot at once. */
const unread = ref(0)

async function loadUnreadCount(): Promise<void> {
  try {
    unread.value = await (await import('@/pl-base/chat')).getTotalUnreadMessageCount()
  }
  catch (error) {
    logFailure('unread count', error)
  }
}

/** Returns a function that checks whether a menu has a red dot. "More" has one if any menu behind it has one. */
export function useDots(): (menu: Menu) => boolean {
  loadUnreadCount()
  on('CONVERSATION_LIST_UPDATED', loadUnreadCount)
  const hasDot = ({ id, pagePath }: Menu): boolean => {
    if (id === moreMenu.id)
      return getOtherMenus().some(hasDot)
    // A user who was signed out of the chat cannot open messages.
    if (pagePath === MESSAGE_PAGE && state.imKicked)
      return false
    return Boolean(state.menuDot[id]) || (pagePath === MESSAGE_PAGE && unread.value > 0)
  }
  return hasDot
}
