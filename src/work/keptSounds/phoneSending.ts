import type { PhoneRecording } from './phoneRecordings'
import { reactive } from 'vue'
import { appUploadApi } from '@/api/audio'
import { succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'
import { logFailure } from '@/pl-base/utils/log'
import { fromDate } from '@/utils/date'
import { phoneRecordings } from './phoneRecordings'
import { keepSending, removeSound, uploadSound } from './sending'
import { belongsToUser } from './soundStore'

export const upload = reactive({
  running: false,
  /** How much of the current recording has been uploaded, in percent. */
  percent: 0,
  /** The number of the signed-in user's recordings that have not reached the server. */
  unsentCount: 0,
})

const getUnsentRecordings = () => phoneRecordings.all().filter(recording => recording.file && belongsToUser(recording))

/** The server expects times without leading zeros: "2027-1-4 9:5:0". */
const timeText = (time: number) => fromDate(time, 'yyyy-MM-dd hh:mm:ss').replace(/\b0(\d)/g, '$1')

async function send(unsentRecording: PhoneRecording): Promise<void> {
  const recording = await uploadSound(phoneRecordings, unsentRecording, share => upload.percent = Math.floor(Number(share) * 100))
  // If another user has signed in during the upload, the recording must not go to their account.
  if (!belongsToUser(recording))
    throw new Error('its owner has left')
  const { estateId, tenantId, startTime, ms = 0, stored } = recording
  const reply = await appUploadApi({
    estateId,
    tenantId,
    recordTime: timeText(startTime),
    duration: ms,
    fileUrl: stored.previewUrl,
    ...stored,
  })
  if (!succeeded(reply))
    throw reply
  await removeSound(phoneRecordings, recording)
}

async function sendAll(isAsked: boolean): Promise<void> {
  const tried = new Set<string>()
  let failed = false
  const next = () => getUnsentRecordings().find(({ id }) => !tried.has(id))
  for (let recording = next(); recording; recording = next()) {
    tried.add(recording.id)
    Object.assign(upload, { running: true, percent: 0 })
    await send(recording).catch((error) => {
      logFailure('phone record', error)
      failed = true
    })
  }
  if (upload.running && (isAsked || !failed))
    toast({ title: failed ? '上传失败' : '上传成功', mask: true })
  upload.running = false
}

export const sendPhoneRecordings = keepSending('send phone recordings', sendAll, () => upload.unsentCount = getUnsentRecordings().length)
