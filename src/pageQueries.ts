import type { RecordingQuery } from './plapp-aicard/resouce/components/detail/useRecordingPage'

/** The query parameters of the pages that are opened from many places. The compiler reports any other parameter. */
declare module './kit/query' {
  interface PageQueries {
    '/pages/addressBook/userDetail': { userId?: string, from?: string }
    '/pages/messageChat/index': { type?: 'C2C' | 'GROUP', chatId?: string }
    '/plapp-aicard/customerDetail/index': { id: string }
    '/plapp-aicard/resouce/detail': RecordingQuery & { beginTime?: string, showVideo?: string }
    '/plapp-aicard/visitorDetail/customer': { id: string, hasServiceScore?: string, hasImChat?: string, action?: string, speechId?: string, hitId?: string }
    '/plapp-aicard/visitorDetail/recording': { visitId: string, visitTime?: string, type?: string }
    '/plapp-customer/edit/index': { id?: string }
    '/plapp-lumen/dataMethod/myMethod': { id?: string, isAdd: string }
  }
}
