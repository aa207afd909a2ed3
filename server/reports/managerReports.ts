import type { Day } from '@/utils/day'
import { toDay } from '@/utils/day'
import { projectOf } from '../account/organization'

/** The daily report on a project, for its managers. */
export interface ManagerReport { id: string, estateId: string, day: Day }

export function managerReport(estateId: string, day: Day): ManagerReport {
  return { id: `${estateId}-${day.replaceAll('-', '')}`, estateId, day }
}

/** Every past day has a report. */
export function managerReportOf(id: string): ManagerReport | undefined {
  const [, estateId = '', ...date] = /^(\d+)-(\d{4})(\d\d)(\d\d)$/.exec(id) ?? []
  const day = date.join('-')
  return projectOf(estateId) && day < toDay() ? { id, estateId, day } : undefined
}
