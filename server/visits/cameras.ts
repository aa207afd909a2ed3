import type { Recording } from '../recordings/recordings'
import type { VisitVideo } from '@/api/visitVideo'
import { fromDate } from '@/utils/date'

/** A visitor's way through the sales office, in seconds of the recording. Between the last two rooms, no camera films the visitor. */
const route = [
  { region: '接待区', from: 0, to: 60 },
  { region: '沙盘区', from: 60, to: 115 },
  { region: '洽谈区', from: 125, to: 181 },
]

const hasPoints = ({ id }: Recording) => Number(id) % 2 === 1

/** Where the visitor was at a time of the recording, in milliseconds. */
export const regionAt = (time: number) => route.find(({ from, to }) => from * 1000 <= time && time < to * 1000)?.region

export function videoOf(recording: Recording): VisitVideo {
  const clock = (second: number) => fromDate(recording.startTime + second * 1000, 'yyyy-MM-dd hh:mm:ss')
  const stored = route.map(({ region, from, to }) => ({ region, startTime: clock(from), endTime: clock(to), videoUrl: '/files/camera.mp4' }))
  if (hasPoints(recording))
    return { consultantTraceTaskResultRespList: stored.map(({ region: location, ...trace }) => ({ ...trace, location })) }
  // The video of the last room is stored on a separate recorder.
  return {
    videoTimeAxisList: stored.map(({ region, videoUrl, ...times }, at) => {
      const source = at < 2 ? { videoUrl } : { faceFieldId: 'camera-3' }
      return { region, ...times, locations: [{ ...times, ...source }] }
    }),
  }
}
