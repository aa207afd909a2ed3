import type { Envelope } from '@/api/endpoint'
import type { NewEntrance } from '@/api/pageConfig'
import { succeeded } from '@/api/endpoint'
import { cancelConfigApi, fetchPageConfigTopUpSaveApi } from '@/api/pageConfig'
import { withLoading } from '@/kit/feedback'
import { customReport } from '../track'

async function sendAndReport(request: Promise<Envelope>, showLoading: boolean, fields: Record<string, string>): Promise<boolean> {
  const done = succeeded(await (showLoading ? withLoading(request, { mask: true }) : request))
  if (done)
    customReport('button_click', fields)
  return done
}

/** Pins an entrance to the top of the customer book; `from`: where the user did so, for the usage report. True if the server agreed. */
export function _addTopTrance(entrance: NewEntrance, showLoading = true, from = '单个客户'): Promise<boolean> {
  return sendAndReport(fetchPageConfigTopUpSaveApi(entrance), showLoading, { button_title: '添加置顶入口', content2: from })
}

export function _cancelTopTrance(entrance: { appTopUpId: string, estateId: string }, showLoading = true): Promise<boolean> {
  return sendAndReport(cancelConfigApi(entrance), showLoading, { button_title: '取消置顶入口' })
}
