import { detailVideoApi, fetchStreamAddressApi, heavenlEye, postStreamInterruptApi } from '@/api/visitVideo'
import { answer } from '../http'
import { videoOf } from '../world/cameras'
import { visitOfRecording } from '../world/visits'
import { recordingFor } from './audio'

answer(heavenlEye, (_, { tenantId }) => tenantId === '301')
answer(detailVideoApi, ({ id }, me) => {
  const recording = recordingFor(me, id)
  return visitOfRecording(id) ? videoOf(recording) : {}
})
answer(fetchStreamAddressApi, () => ({ streamAddress: '/files/camera.m3u8' }))
/** The same film for everybody: it goes on. */
answer(postStreamInterruptApi, () => null)
