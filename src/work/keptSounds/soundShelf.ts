import type { Uploaded } from '@/pl-base/utils/sliceFile'
import { get, set } from '@/kit/storage'
import { getToken, getUserInfoSync, persistPrefix } from '@/pl-base/utils/storage'

/** Taken by the phone. From its first second on it belongs to a user, whoever is signed in later. */
export interface KeptSound {
  id: string
  userId: string
  startTime: number
  /** The kept file and how long it sounds, in ms; a running one has neither yet. */
  file?: string
  ms?: number
  /** Once the file lies with the server, which still has to hear what it is. */
  stored?: Uploaded
}

export interface SoundShelf<Sound extends KeptSound> {
  all: () => Sound[]
  remember: (sound: Sound) => Sound
  forget: (sound: Pick<KeptSound, 'id'>) => void
}

/** What runs, or still has to reach the server; it outlives the app's end and every sign-out. */
export function soundShelf<Sound extends KeptSound>(name: string): SoundShelf<Sound> {
  const key = `${persistPrefix}${name}`
  const all = () => get<Sound[]>(key) ?? []
  const others = ({ id }: Pick<KeptSound, 'id'>) => all().filter(other => other.id !== id)
  return {
    all,
    remember: (sound) => {
      set(key, [...others(sound), sound])
      return sound
    },
    forget: sound => set(key, others(sound)),
  }
}

export const isOwn = ({ userId }: KeptSound) => Boolean(getToken()) && getUserInfoSync().id === userId
