import type { CameraPoint, CameraTrace, VisitArea } from '@/api/visitVideo'
import { fromDate, toTime } from '@/utils/date'

export interface Span { start: number, end: number }
type Placed<T> = T & Span

export interface Timeline { areas: Placed<VisitArea>[], points: Placed<CameraPoint>[] }

interface Stretch { startTime: string, endTime: string }

const withTimes = <T extends Stretch>(entry: T): Placed<T> => ({ ...entry, start: toTime(entry.startTime), end: toTime(entry.endTime) })

export const spanAt = <T extends Span>(spans: T[], time: number) => spans.find(({ start, end }) => start <= time && time < end)

/** The times of two cameras may overlap: then each trace begins where the trace before it ended. */
export function areasOfTraces(traces: CameraTrace[]): VisitArea[] {
  return traces.flatMap((trace, at) => {
    const { start, end } = withTimes(trace)
    const former = at ? toTime(traces[at - 1]!.endTime) : 0
    if (trace.startTime === trace.endTime || (former >= start && end <= former))
      return []
    const from = Math.max(start, former)
    const region = trace.location || `点位${at}`
    const startTime = fromDate(from, 'yyyy-MM-dd hh:mm:ss')
    const point = { ...trace, startTime, videoPlayTime: (from - start) / 1000, videoUrl: trace.videoUrl || trace.filePath }
    return [{ region, startTime, endTime: trace.endTime, locations: [point] }]
  })
}

/** Keeps what lies within the recording. If the cameras report areas (`isNewMode` is false), the first area is extended to the recording's start, and the last area to its end. */
export function timelineOf(list: VisitArea[], recording: Stretch, isNewMode: boolean): Timeline {
  const whole = withTimes(recording)
  const within = list.map(withTimes).filter(({ start, end }) => end > whole.start && start < whole.end)
  const areas = [...within].sort((a, b) => a.start - b.start)
  if (!areas.length || isNewMode)
    return { areas, points: areas.flatMap(({ locations = [] }) => locations.map(withTimes)) }
  Object.assign(areas[0]!, { startTime: recording.startTime, start: whole.start })
  Object.assign(areas.at(-1)!, { endTime: recording.endTime, end: whole.end })
  const points = areas.flatMap(({ start, locations = [] }) => locations.map(point => ({ ...withTimes(point), areaStart: start })))
  if (points.length) {
    points[0]!.start = points[0]!.areaStart
    points.at(-1)!.end = whole.end
  }
  return { areas, points }
}
