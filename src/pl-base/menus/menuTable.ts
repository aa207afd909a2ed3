export interface Menu {
  id: string
  /** The server's code of the application. */
  code: string
  pagePath: string
  text: string
  contentType: 'page' | 'popup'
  pageType: 'application' | 'platform' | 'system'
}

function row(code: string, id: string, pagePath: string, text: string, pageType: Menu['pageType'], contentType: Menu['contentType'] = 'page') {
  return ({ id, code, pagePath, text, contentType, pageType }) satisfies Menu
}

/** Every home page that the tab bar can offer. */
export const menuTable: readonly Menu[] = [
  row('APP_CUSTOMER', 'customerCenter', '/plapp-customer/customer/index', '客户', 'application'),
  row('APP_DLN', 'customerTrim', '/plapp-beta/customerTrim/index', '盘客', 'application'),
  row('APP_GP', 'card', '/plapp-aicard/aiCard/cardList', '工牌', 'application'),
  row('APP_MESSAGE', 'message', '/pages/message/index', '消息', 'platform'),
  row('APP_RESOURCES', 'resources', '/plapp-resources/resources/index', '知识库', 'application'),
  row('APP_DATA', 'lumenData', '/plapp-lumen/index', '数据', 'application'),
  row('APP_CONTACTS', 'addressBook', '/pages/addressBook/index', '通讯录', 'platform'),
  row('workbench', 'workbench', '/pages/workbench/index', '工作台', 'system'),
]

/** Opens the panel with the menus that are not on the tab bar. Always the last entry of the bar. */
export const moreMenu: Menu = row('more', 'more', '/pages/more/index', '更多', 'system', 'popup')
