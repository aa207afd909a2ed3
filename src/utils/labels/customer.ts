import type { Labels } from '../types'

/** Some servers send the gender as a word, but the pictures are chosen by its number. */
export const genderOf = (name?: string) => ['', '男', '女'].indexOf(name ?? '')

export const dealStatusEnum: Labels = { 1: '认筹', 2: '认购', 3: '签约' }
export const dealColors = ['', 'orange', 'blue', 'violet']
export const dealStateEnum: Labels = { 0: '未成交', ...dealStatusEnum }
export const intentLevelEnum: Labels = { A: 'A级', B: 'B级', C: 'C级', D: 'D级', E: 'E级' }

/** The system that a customer, or something known about them, comes from. */
export const traceEnum: Labels = { dizev: 'Dapplin', zevovoz: 'Quillet', face: '人脸', third: '第三方应用', customer: '客户中心' }

/** What the card of a customer in the book can show. */
export const customerCardCodeEnum = {
  name: '客户姓名',
  phone: '客户手机号',
  cus_name: '销售顾问',
  visit_status: '来访阶段',
  event: '客户动态',
  intent_level: '意向等级',
  deal_status: '客户状态',
  todo: '提醒',
}

/** What a colleague may do with a customer that is shared with them. */
export const authorityEnum = { VIEW: '可查看', EDIT: '可编辑' }
/** Who may open the link to a customer. */
export const linkVisibilityEnum: Labels = { 0: '仅添加的协作者可通过链接打开内容', 1: '项目内获得链接的人可查看', 2: '互联网上获得链接的人可查看' }

/** The groups that every customer book has. */
export const PinGroupEnum = [
  { id: '1', groupName: '全部' },
  { id: '2', groupName: '提醒' },
  { id: '3', groupName: '关注' },
  { id: '4', groupName: '无效' },
  { id: '5', groupName: '我共享的' },
  { id: '6', groupName: '共享给我' },
]

/** The page that a reminder opens, by its `linkCode`, and the product that the project must have for it. */
export const todoEnum: Record<string, { path: string, production: 'card' | 'dizev' }> = {
  zevovoz_visit_new: { path: '/plapp-aicard/customer-list/index', production: 'card' },
  dizev_cus_event_new: { path: '/plapp-beta/third/customerTrimDetails/index', production: 'dizev' },
  dizev_cus_sale_perfect: { path: '/plapp-customer/detail/index', production: 'dizev' },
  memo_reminder: { path: '/plapp-customer/detail/index', production: 'dizev' },
}

/** What the assistant offers to ask about a customer. */
export const basicPrompt = ['购房目的', '工作地', '收入情况', '现住地', '购房预算', '客户白描', '置业次数', '贷款比例', '家庭结构']
