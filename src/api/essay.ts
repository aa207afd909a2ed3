import type { Picture } from './account'
import { service } from './endpoint'
import { services } from './services'

/** How somebody would say a talk point; others learn from it. */
export interface Essay {
  id: string
  essay: string
  /** 1: the standard one; others are contributed. */
  essayType: number
  user: { name: string, avatar?: Picture }
}

export const essayCollectBySpeech = service(services.DEFAULT).get<{ speechId: string }, Essay[]>('/essayCollect/by-speech')
