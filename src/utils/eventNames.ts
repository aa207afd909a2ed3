/** Events with which a page reports a change to the other open pages. */
export const customerEvents = {
  /** `{ action: 'reset' | 'update' }`: the temporary group changed. */
  UpdatePortrayal: 'PL_APP_CUSTOMER_UPDATE_PORTRAIL',
  /** `{ action: 'add' | 'edit' | 'del', data }`: the group `data` was saved or deleted. */
  GroupEdit: 'PL_APP_CUSTOMER_GROUP_EDIT',
  /** `{ id }` of the customer that changed. */
  UpdateCustomerList: 'PL_APP_CUSTOMER_UPDATE_CUSTOMER_LIST',
} as const

/** A visit was created: the badge's home page opens its list of visits, and loads it again. */
export const aiCardListRefresh = 'AV_AICARDLISTREFRESH'

/** The user has judged a risk as valid or invalid: pages that count risks load their numbers again. */
export const riskJudged = 'riskJudged'

/** An analytics board was saved, or switched on or off: pages that show it load it again. */
export const boardChanged = 'boardChanged'

/** A badge was set up: the list of badges is loaded again. */
export const refreshDeviceList = 'refreshDeviceList'
/** Storage keys through which one page gives data to the next. That page removes the data, unless it needs them again after a reload. */
export const sharedKeys = {
  ANALYSIS_MODEL_SPEECH_TAGS: 'STORAGE_ANALYSIS_MODEL_SPEECH_TAGS',
  VISITOR_ORDER_NEXT_STEP: 'STORAGE_VISITOR_ORDER_NEXT_STEP',
  CUSTOMER_FINDINGS: 'customerOfList',
} as const
