import type { Remark, WeeklyHead } from '@/api/weekly'
import { reactive } from 'vue'
import { getInterpretApi, getNameApi } from '@/api/weekly'
import { useLatest } from '@/components/list/useLatest'
import { withLoading } from '@/kit/feedback'
import { cards } from './sections'

const emptyHead: WeeklyHead = { estateName: '', startTimeStr: '', endTimeStr: '', operateIfPush: false }

/** The project and the period of a weekly report, and the remarks on its cards. */
export function useWeekly(reportId: string) {
  const head = useLatest(async (): Promise<WeeklyHead> => ({ ...emptyHead, ...await getNameApi({ reportId }) }))
  const remarks = useLatest(async () => await getInterpretApi({ reportId }) ?? [], { shown: () => report.cardList })

  const report = reactive({
    baseInfo: undefined as WeeklyHead | undefined,
    /** One remark for each card. */
    cardList: cards.map((_, at): Remark => ({ reportType: at + 1, remark: '' })),
    /** The id of the user who interprets the report. Undefined while it is not known; empty when nobody has written a remark yet. */
    interpreter: undefined as string | undefined,
    /** Why the remarks could not be read. */
    remarksError: undefined as unknown,
    error: undefined as unknown,
    loadHead,
    loadRemarks,
    load,
  })

  async function loadHead(): Promise<void> {
    report.baseInfo = await withLoading(head.load(), { title: '加载中', mask: true }) ?? report.baseInfo
    report.error = report.baseInfo ? undefined : head.error.value
  }

  async function loadRemarks(): Promise<void> {
    const newRemarks = await remarks.load()
    report.remarksError = remarks.error.value
    if (!newRemarks)
      return
    report.interpreter = String(newRemarks[0]?.userId ?? '')
    report.cardList = report.cardList.map((slot) => {
      const slotRemark = newRemarks.findLast(({ reportType }) => Number(reportType) === slot.reportType)
      return { ...slot, remark: slotRemark?.remark ?? '' }
    })
  }

  async function load(): Promise<void> {
    await Promise.all([loadHead(), loadRemarks()])
  }

  return report
}

export type Weekly = ReturnType<typeof useWeekly>
