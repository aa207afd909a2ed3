import type { DailyReport, ReportPeriod, UploadCount } from '@/api/report'
import { reactive } from 'vue'
import { getAudioAmount, getReportDetail, getReportFinishStatus, getVisitTime, readReport } from '@/api/report'
import { useLatest } from '@/components/list/useLatest'
import { withLoading } from '@/kit/feedback'
import { withParts } from '@/utils/values'

async function readDetail(asked: { reportId: string }): Promise<Partial<DailyReport>> {
  const detail: Partial<DailyReport> = await getReportDetail(asked) ?? {}
  return { ...detail, visitDetailInfos: withParts(detail.visitDetailInfos, 'visitInfo', 'customerInfo', 'exInfo') }
}

/** A daily report with all that stands around it. What fails to load stays as it was. */
export function useDailyReport(reportId: string) {
  const page = reactive({
    reportId,
    detailInfo: undefined as Partial<DailyReport> | undefined,
    audioUploadInfo: {} as Partial<UploadCount>,
    reportTimeInfo: undefined as ReportPeriod | undefined,
    /** Something is left to do in one of the last reports. */
    hasDot: false,
    /** Why there is nothing to show. */
    error: undefined as unknown,
    load,
    loadDot,
    choose,
  })

  const upload = useLatest(async (asked: { reportId: string }) => await getAudioAmount(asked) ?? {})
  const detail = useLatest(readDetail)
  const period = useLatest(getVisitTime)
  const dot = useLatest(getReportFinishStatus)

  async function loadDot(): Promise<void> {
    page.hasDot = await dot.load({ reportId: page.reportId }) ?? page.hasDot
  }

  async function load(): Promise<void> {
    const asked = { reportId: page.reportId }
    const [uploaded, found] = await withLoading(Promise.all([upload.load(asked), detail.load(asked)]))
    page.audioUploadInfo = uploaded ?? page.audioUploadInfo
    page.detailInfo = found ?? page.detailInfo
    page.error = page.detailInfo ? undefined : detail.error.value
    if (page.error)
      return
    loadDot()
    readReport(asked).catch(() => {})
    page.reportTimeInfo = await period.load(asked) ?? page.reportTimeInfo
  }

  /** Another report, to be loaded. */
  function choose(reportId: string): void {
    Object.assign(page, { reportId, detailInfo: undefined, audioUploadInfo: {}, reportTimeInfo: undefined })
  }

  return page
}
