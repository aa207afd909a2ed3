/** Pages that open without a login: the login pages, texts, and pages that are shared with outsiders. */
const publicPages = new Set([
  '/pl-base/pages/login/smsLogin',
  '/pl-base/pages/login/accLogin',
  '/pl-base/pages/login/revampAcc',
  '/pl-base/pages/login/agreement',
  '/pl-base/pages/noAuth/noAuth',
  '/pl-base/pages/webview/webview',
  '/plapp-aicard/resouce/share-voice',
  '/plapp-aicard/resouce/out-voice',
  '/plapp-customer/share-detail/index',
  '/plapp-resources/shares/files',
])

/** Pages that open without a login only through a shared link, which contains `type=outside`. */
const sharedPages = new Set([
  '/plapp-aicard/weeklyReport/index',
  '/plapp-aicard/marketing/details',
  '/plapp-customer/portrait/index',
])

export const isPublicPage = (path: string, { type }: Record<string, string>) => publicPages.has(path) || (type === 'outside' && sharedPages.has(path))

/** Whether the page is for outsiders. The other public pages belong to the login. */
export const isSharedPage = (path: string, query: Record<string, string>) => isPublicPage(path, query) && !path.startsWith('/pl-base/')
