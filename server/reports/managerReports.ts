import type { Day } from '@/utils/day'
import { toDay } from '@/utils/day'
import { projectOf } from '../account/organization'

/** A project's day, as its managers read it. */
export interface ManagerReport { id: string, estateId: string, day: Day }

export function managerReport(estateId: string, day: Day): ManagerReport {
  return { id: `${estateId}-${day.replaceAll('-', '')}`, estateId, day }
}

/** Every day that is over has one. */
export function managerReportOf(id: string): ManagerReport | undefined {
  const [, estateId = '', ...date] = /^(\d+)-(\d{4})(\d\d)(\d\d)$/.exec(id) ?? []
  const day = date.join('-')
  return projectOf(estateId) && day < toDay() ? { id, estateId, day } : undefined
}
