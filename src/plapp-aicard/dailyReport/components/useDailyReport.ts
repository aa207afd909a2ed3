import type { DailyReport, ReportPeriod, UploadCount } from '@/api/report'
import { reactive } from 'vue'
import { getAudioAmount, getReportDetail, getReportFinishStatus, getVisitTime, readReport } from '@/api/report'
import { useLatest } from '@/components/list/useLatest'
import { withLoading } from '@/kit/feedback'
import { fillMissingParts } from '@/utils/values'

async function fetchDetail(query: { reportId: string }): Promise<Partial<DailyReport>> {
  const detail: Partial<DailyReport> = await getReportDetail(query) ?? {}
  return { ...detail, visitDetailInfos: fillMissingParts(detail.visitDetailInfos, 'visitInfo', 'customerInfo', 'exInfo') }
}

const valueOf = <T>(answer: PromiseSettledResult<T>) => answer.status === 'fulfilled' ? answer.value : undefined

/** A daily report with its upload figures and its period. A part that can't be loaded stays as it was. */
export function useDailyReport(reportId: string) {
  const page = reactive({
    reportId,
    detailInfo: undefined as Partial<DailyReport> | undefined,
    audioUploadInfo: {} as Partial<UploadCount>,
    reportTimeInfo: undefined as ReportPeriod | undefined,
    /** One of the last reports still has unfinished tasks. */
    hasDot: false,
    /** Why there is nothing to show. */
    error: undefined as unknown,
    load,
    loadDot,
    choose,
  })

  const dot = useLatest(getReportFinishStatus)
  const { load: read } = useLatest((query: { reportId: string }) => Promise.allSettled([
    fetchDetail(query),
    getAudioAmount(query),
    getVisitTime(query),
  ]), { shown: () => page.detailInfo })

  async function loadDot(): Promise<void> {
    page.hasDot = await dot.load({ reportId: page.reportId }) ?? page.hasDot
  }

  /** Returns false if `load` was called again meanwhile, for example for another report. */
  async function load(): Promise<boolean> {
    const query = { reportId: page.reportId }
    const answers = await withLoading(read(query))
    if (!answers)
      return false
    const [detail, uploaded, period] = answers
    if (detail.status === 'fulfilled')
      page.detailInfo = detail.value
    page.error = detail.status === 'rejected' && !page.detailInfo ? detail.reason : undefined
    page.audioUploadInfo = valueOf(uploaded) ?? page.audioUploadInfo
    page.reportTimeInfo = valueOf(period) ?? page.reportTimeInfo
    if (!page.error) {
      loadDot()
      readReport(query).catch(() => {})
    }
    return true
  }

  /** Switches to another report. The caller then loads it. */
  function choose(reportId: string): void {
    Object.assign(page, { reportId, detailInfo: undefined, audioUploadInfo: {}, reportTimeInfo: undefined })
  }

  return page
}
