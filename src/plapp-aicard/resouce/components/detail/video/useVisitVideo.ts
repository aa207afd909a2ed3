import type { RecordingDetail } from '@/api/audio'
import type { CameraPoint } from '@/api/visitVideo'
import type { AudioEngine } from '@/components/sound/useAudioEngine'
import type { Transcript } from '@/components/transcript/useTranscript'
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { succeeded } from '@/api/endpoint'
import { detailVideoApi, fetchStreamAddressApi, heavenlEye } from '@/api/visitVideo'
import { useLatest } from '@/components/list/useLatest'
import { toast } from '@/kit/feedback'
import { backgroundPlayer, playback } from '@/pl-base/playback'
import { fromDate, toTime } from '@/utils/date'
import { areasOfTraces, spanAt, timelineOf } from './timeline'

interface Picture { src: string, isHls: boolean, from: number }

const BLANK = '空白'
const OFFLINE = '3120500'
/** A message announces each area this long before the customer enters it. */
const AHEAD_MS = 2000
/** When the sound moves farther than this at once, the user has jumped to another place. */
const LEAP_MS = 1000

/** Adds the current time to the address: otherwise the player would not load the same video again. */
const stamped = (address: string) => `${address}${address.includes('?') ? '&' : '?'}_timestamp=${Date.now()}`

/** The video from the sales office's cameras during a recording, in sync with the sound. */
export function useVisitVideo(recording: () => RecordingDetail | undefined, transcript: Transcript, audio: AudioEngine) {
  const { data, load } = useLatest(async (id: string) => {
    const open = await heavenlEye()
    return succeeded(open) && open.data ? (await detailVideoApi({ id })).data : undefined
  })
  watch(() => recording()?.id, (id) => {
    data.value = undefined
    if (id)
      load(id)
  })

  const isNewMode = computed(() => Boolean(data.value?.consultantTraceTaskResultRespList))
  const timeline = computed(() => {
    if (!data.value)
      return { areas: [], points: [] }
    const { consultantTraceTaskResultRespList: traces, videoTimeAxisList = [] } = data.value
    const { startTime = '', endTime = '' } = recording() ?? {}
    const areas = traces ? areasOfTraces(traces) : videoTimeAxisList
    return timelineOf(areas, { startTime, endTime }, isNewMode.value)
  })
  const isFolded = ref(false)
  const isShown = computed(() => timeline.value.areas.length > 0 && !isFolded.value)

  const start = computed(() => toTime(recording()?.startTime ?? 0))
  const now = computed(() => start.value + transcript.position)
  const area = computed(() => spanAt(timeline.value.areas, now.value))
  const kind = computed(() => isNewMode.value ? '点位' : '区域')
  /** With areas, the last camera that saw the customer is shown until another camera sees them. */
  const former = computed(() => area.value && !isNewMode.value
    ? timeline.value.points.findLast(({ end, videoUrl }) => !videoUrl && end <= now.value)
    : undefined)
  const point = computed(() => spanAt(timeline.value.points, now.value) ?? former.value)

  const picture = shallowRef<Picture>()
  const isOffline = ref(false)

  async function streamOf({ faceFieldId: fieldId, username, password, cameraIp, nvrIp }: CameraPoint) {
    const [startTime, endTime] = [fromDate(now.value, 'yyyy-MM-dd hh:mm:ss'), fromDate(now.value, 'yyyy-MM-dd 23:59:59')]
    const { data } = await fetchStreamAddressApi({
      playModelEnum: 'ZLM',
      playStreamEnum: 'HISTORY',
      streamTypeEnum: 'MAIN',
      streamActionEnum: 'PLAY',
      speed: audio.rate,
      startTime,
      endTime,
      fieldId,
      username,
      password,
      cameraIp,
      nvrIp,
    })
    return data
  }

  let lastSyncId = 0
  /** Shows the video at the current position of the sound. */
  async function sync(): Promise<void> {
    const syncId = ++lastSyncId
    const shown = point.value
    isOffline.value = false
    if (!isShown.value || !shown || area.value?.region === BLANK)
      return void (picture.value = undefined)
    const { videoUrl, videoPlayTime = 0, start } = shown
    const from = videoUrl ? videoPlayTime + (now.value - start) / 1000 : 0
    const stream = videoUrl ? undefined : await streamOf(shown)
    if (syncId !== lastSyncId)
      return
    isOffline.value = stream?.code === OFFLINE
    const address = videoUrl || stream?.streamAddress?.replace('.live.flv', '/hls.m3u8')
    picture.value = address ? { src: stamped(address), isHls: !videoUrl, from } : undefined
  }

  watch([now, point, isShown, () => audio.rate], ([time, ...others], [before, ...former]) => {
    if (Math.abs(time - before) > LEAP_MS || others.some((value, at) => value !== former[at]))
      sync()
  })

  const isUnseen = computed(() => timeline.value.points.length > 0 && !point.value)
  const warning = computed(() => {
    if (isOffline.value)
      return '设备不在线'
    return isUnseen.value ? '当前时间客户未出现在摄像头范围内' : ''
  })

  const upcoming = computed(() => spanAt(timeline.value.areas, now.value + AHEAD_MS))
  const announce = (region?: string) => toast({ title: `客户进入${region || '未知'}${kind.value}`, duration: 3000 })
  watch(upcoming, (next) => {
    if (audio.playing && isShown.value && next && next !== area.value && next.end - next.start > 1000)
      announce(next.region)
  })

  backgroundPlayer.on('ended', () => {
    if (isShown.value && playback.audioInfo.id === recording()?.id)
      toast({ title: '客户接访视频已播放完毕', duration: 3000 })
  })

  return reactive({
    isShown,
    isFolded,
    fold: (folded: boolean) => isFolded.value = folded,
    areas: computed(() => timeline.value.areas),
    area,
    kind,
    picture,
    warning,
    sync,
    enter: ({ start: time, region }: { start: number, region?: string }) => {
      transcript.seek(time - start.value)
      announce(region)
    },
  })
}

export type VisitVideoState = ReturnType<typeof useVisitVideo>
