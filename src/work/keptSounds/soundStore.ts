import type { Uploaded } from '@/pl-base/utils/sliceFile'
import { get, set } from '@/kit/storage'
import { getToken, getUserInfoSync, persistPrefix } from '@/pl-base/utils/storage'

/** A recording made by the phone. It belongs to the user who began it, also when another user signs in later. */
export interface KeptSound {
  id: string
  userId: string
  startTime: number
  /** The saved file and its length in ms; a running recording has neither yet. */
  file?: string
  ms?: number
  /** The uploaded file. The server does not know yet which recording it is. */
  stored?: Uploaded
}

export interface SoundStore<Sound extends KeptSound> {
  all: () => Sound[]
  save: (sound: Sound) => Sound
  remove: (sound: Pick<KeptSound, 'id'>) => void
}

/** The phone's list of recordings that still run or have not reached the server. It stays when the app closes and when the user signs out. */
export function createSoundStore<Sound extends KeptSound>(name: string): SoundStore<Sound> {
  const key = `${persistPrefix}${name}`
  const all = () => get<Sound[]>(key) ?? []
  const others = ({ id }: Pick<KeptSound, 'id'>) => all().filter(other => other.id !== id)
  return {
    all,
    save: (sound) => {
      set(key, [...others(sound), sound])
      return sound
    },
    remove: sound => set(key, others(sound)),
  }
}

export const belongsToUser = ({ userId }: KeptSound) => Boolean(getToken()) && getUserInfoSync().id === userId
