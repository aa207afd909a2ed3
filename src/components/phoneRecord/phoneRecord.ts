import type { LocalFile } from '@/kit/files'
import { reactive } from 'vue'
import { succeeded } from '@/api/endpoint'
import { appUploadApi } from '@/api/visitManager'
import { toast } from '@/kit/feedback'
import { overlay } from '@/kit/overlays'
import { record, stopRecording } from '@/kit/sound/recorder'
import { manifest } from '@/pl-base/manifest'
import { logFailure } from '@/pl-base/utils/log'
import { MIB, sliceFileUpload } from '@/pl-base/utils/sliceFile'
import { getEstateInfoSync } from '@/pl-base/utils/storage'
import { fromDate } from '@/utils/date'

/** A conversation recorded with the phone's own microphone, wherever in the app the user goes meanwhile. */
export const phoneRecord = reactive({
  phase: 'idle' as 'idle' | 'preparing' | 'recording' | 'finishing' | 'uploading',
  /** The panel is open; folded away, a recording still shows as a small tag. */
  open: false,
})

const LONGEST = 180 * 60

const placePanel = overlay(() => import('./PhoneRecord.vue'))

export async function openPhoneRecorder(): Promise<void> {
  await placePanel()
  phoneRecord.open = true
}

export async function startPhoneRecord(): Promise<void> {
  const { id: estateId, tenantId } = getEstateInfoSync()
  let startTime = Date.now()
  phoneRecord.phase = 'preparing'
  try {
    await record({
      max: LONGEST,
      keep: true,
      notice: '正在录音中,不要关闭应用',
      // The server takes this form: no zeros lead.
      done: ({ file }) => upload(file, { estateId, tenantId, recordTime: fromDate(startTime, 'yyyy-MM-dd hh:mm:ss').replace(/\b0(\d)/g, '$1') }),
    })
    startTime = Date.now()
    phoneRecord.phase = 'recording'
  }
  catch (error) {
    logFailure('phone record', error)
    phoneRecord.phase = 'idle'
    const isRefused = (error as Error).message === 'refused'
    toast({ title: isRefused ? `前往"${manifest.name}"权限管理中开启"麦克风"权限` : '开始录音失败', mask: true })
  }
}

export function stopPhoneRecord(): void {
  phoneRecord.phase = 'finishing'
  stopRecording()
}

type About = Pick<Parameters<typeof appUploadApi>[0], 'estateId' | 'tenantId' | 'recordTime'>

/** A recording that does not arrive stays in the phone's cache. */
async function upload(file: LocalFile, about: About): Promise<void> {
  phoneRecord.phase = 'uploading'
  const { data: stored } = await sliceFileUpload({ file, fileSize: MIB })
  const arrived = stored && succeeded(await appUploadApi({ ...about, fileUrl: stored.previewUrl, ...stored }))
  Object.assign(phoneRecord, { phase: 'idle', open: false })
  if (arrived)
    file.remove()
  toast({ title: arrived ? '上传成功' : '上传失败', mask: true })
}
