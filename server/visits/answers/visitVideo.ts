import { detailVideoApi, fetchStreamAddressApi, heavenlEye, postStreamInterruptApi } from '@/api/visitVideo'
import { answer } from '../../core/http'
import { recordingFor } from '../../recordings/answers/audio'
import { videoOf } from '../cameras'
import { visitOfRecording } from '../visits'

answer(heavenlEye, (_, { tenantId }) => tenantId === '301')
answer(detailVideoApi, ({ id }, me) => {
  const recording = recordingFor(me, id)
  return visitOfRecording(id) ? videoOf(recording) : {}
})
answer(fetchStreamAddressApi, () => ({ streamAddress: '/files/camera.m3u8' }))
/** All viewers get the same demo film, so there is no stream to stop. */
answer(postStreamInterruptApi, () => null)
