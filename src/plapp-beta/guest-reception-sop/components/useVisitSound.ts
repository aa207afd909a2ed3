import { ref } from 'vue'
import { fetchAudioDetailApi, fetchDizevSopDetailV3Api } from '@/api/assessmentMeeting'
import { succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'
import { whileHere } from '@/kit/pages'
import { withQuery } from '@/kit/query'
import { verifyEstateByProduction } from '@/pl-base/session/rights'

/** The recordings of the reception that the meeting is about. Those with a video come first. */
export function useVisitSound(visitId: string) {
  const hasVideo = ref(0)
  const audioIds = ref<string[]>()

  async function read() {
    const [detail, sound] = await Promise.all([fetchDizevSopDetailV3Api({ visitId, trace: 'dizev' }), fetchAudioDetailApi({ visitId })])
    hasVideo.value = succeeded(detail) ? detail.data?.hasVideo ?? 0 : 0
    if (succeeded(sound))
      audioIds.value = [...sound.data?.audios ?? []].sort((a, b) => b.hasVideo - a.hasVideo).map(({ id }) => id)
    return audioIds.value
  }
  read()

  async function openSound() {
    const id = audioIds.value ?? await whileHere(read())
    if (!id)
      return
    if (!id.length)
      return toast('未关联语音')
    await verifyEstateByProduction({ production: 'dizev', redirectUrl: withQuery('/plapp-aicard/resouce/detail', { id, showVideo: hasVideo.value }) })
  }
  return { hasVideo, openSound }
}
