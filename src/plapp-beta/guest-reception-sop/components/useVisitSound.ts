import { ref } from 'vue'
import { fetchAudioDetailApi, fetchDizevSopDetailV3Api } from '@/api/assessmentMeeting'
import { succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'
import { withQuery } from '@/kit/query'
import { verifyEstateByProduction } from '@/pl-base/session/rights'

/** The recordings of the reception that the meeting looks back on, those with a video first. */
export function useVisitSound(visitId: string) {
  const hasVideo = ref(0)
  const audioIds = ref<string[]>([])

  fetchDizevSopDetailV3Api({ visitId, trace: 'dizev' }).then(reply => hasVideo.value = succeeded(reply) ? reply.data?.hasVideo ?? 0 : 0)
  fetchAudioDetailApi({ visitId }).then((reply) => {
    const audios = succeeded(reply) ? reply.data?.audios ?? [] : []
    audioIds.value = [...audios].sort((a, b) => b.hasVideo - a.hasVideo).map(({ id }) => id)
  })

  function openSound() {
    if (!audioIds.value.length)
      return toast('未关联语音')
    verifyEstateByProduction({ production: 'dizev', redirectUrl: withQuery('/plapp-aicard/resouce/detail', { id: audioIds.value, showVideo: hasVideo.value }) })
  }
  return { hasVideo, openSound }
}
