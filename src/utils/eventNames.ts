/** What pages tell each other, wherever they lie in the stack. */
export const customerEvents = {
  /** `{ action: 'reset' | 'update' }`: the temporary group changed. */
  UpdatePortrayal: 'PL_APP_CUSTOMER_UPDATE_PORTRAIL',
  /** The edited group. */
  GroupEdit: 'PL_APP_CUSTOMER_GROUP_EDIT',
  /** `{ id }` of the customer that changed. */
  UpdateCustomerList: 'PL_APP_CUSTOMER_UPDATE_CUSTOMER_LIST',
} as const

/** A visit was created: the badge home shows its visits, loaded anew. */
export const aiCardListRefresh = 'AV_AICARDLISTREFRESH'

/** A risk was called valid or invalid: whoever counts risks counts anew. */
export const riskJudged = 'riskJudged'

/** An analytics board was put to use, out of use, or saved: what shows it reads it anew. */
export const boardChanged = 'boardChanged'

/** A badge was set up: the list of badges loads anew. */
export const refreshDeviceList = 'refreshDeviceList'
/** What one page leaves in storage for the next, which takes it, or reads it where it may be reloaded. */
export const handOver = {
  ANALYSIS_MODEL_SPEECH_TAGS: 'STORAGE_ANALYSIS_MODEL_SPEECH_TAGS',
  VISITOR_ORDER_NEXT_STEP: 'STORAGE_VISITOR_ORDER_NEXT_STEP',
  CUSTOMER_FINDINGS: 'customerOfList',
} as const
