import type { KeptSound, SoundStore } from './soundStore'
import type { Uploaded } from '@/pl-base/utils/sliceFile'
import { succeeded } from '@/api/endpoint'
import { onAppShow } from '@/kit/app'
import { onNetworkChange } from '@/kit/network'
import { afterJump } from '@/kit/pages'
import { readSavedRecording } from '@/kit/sound/keptRecordings'
import { isLockedElsewhere, withWindowLock } from '@/kit/windowLock'
import { hasEnteredApp } from '@/pl-base/links/noticeTarget'
import { MIB, sliceFileUpload } from '@/pl-base/utils/sliceFile'
import { getUserInfoSync } from '@/pl-base/utils/storage'

type UploadedSound<Sound> = Sound & { stored: Uploaded }

/** Uploads the file of a recording, and notes that in the store, so that later tries don't upload it again. Rejects when the upload fails or the file is gone. */
export function uploadSound<Sound extends KeptSound>(
  store: SoundStore<Sound>,
  { id }: Sound,
  onProgress?: (share: string) => void,
): Promise<UploadedSound<Sound>> {
  return withWindowLock(`store sound ${id}`, async () => {
    const find = () => store.all().find(sound => sound.id === id)
    const sound = find()
    if (sound?.stored)
      return sound as UploadedSound<Sound>
    const file = sound && await readSavedRecording(sound.file!)
    if (!file) {
      if (sound && !await isLockedElsewhere(sound.file!))
        store.remove(sound)
      throw new Error('the recording is gone')
    }
    const sent = await sliceFileUpload({ file, fileSize: MIB, retry: 4, stepCallback: onProgress })
    // The answer to a failed upload may also contain data, such as the reason.
    if (!succeeded(sent) || !sent.data)
      throw sent
    const done = { ...sound, stored: sent.data }
    // A recording that was deleted during its upload must not come back.
    if (find())
      store.save(done)
    return done
  })
}

/** Removes a recording from the phone. Call it after the server has the file and knows which recording it is, or if the recording is no longer needed. */
export async function removeSound<Sound extends KeptSound>(store: SoundStore<Sound>, sound: Sound): Promise<void> {
  store.remove(sound)
  const file = await readSavedRecording(sound.file!).catch(() => undefined)
  file?.remove()
}

/** The pause doubles after each failure. Otherwise a recording that the server refuses would be uploaded again every few minutes, all day. */
const PAUSE_MS = { first: 5 * 60000, last: 60 * 60000 }

/**
 * Calls `sendAll` until nothing is left to send: after each pause, and at once when a user signs in or the network
 * returns. `isAsked` is false for tries that the app makes by itself, except after a login: the user need not see
 * their failures.
 */
export function keepSending(lockName: string, sendAll: (isAsked: boolean) => Promise<void>, countUnsent: () => number) {
  let sending: Promise<void> | undefined
  let retryTimer: ReturnType<typeof setTimeout>
  let pauseMs = 0
  let pauseStart = 0

  function send(isAsked = true): Promise<void> {
    countUnsent()
    // Otherwise a new recording would wait as long as an old one that the server refuses.
    if (isAsked)
      pauseMs = 0
    return sending ??= withWindowLock(lockName, () => sendAll(isAsked)).finally(() => {
      sending = undefined
      clearTimeout(retryTimer)
      pauseMs = countUnsent() && Math.min(pauseMs * 2 || PAUSE_MS.first, PAUSE_MS.last)
      pauseStart = Date.now()
      if (pauseMs)
        retryTimer = setTimeout(send, pauseMs, false)
    })
  }

  let lastUser = ''
  afterJump(() => {
    const { id = '' } = hasEnteredApp() ? getUserInfoSync() : {}
    if (id && id !== lastUser)
      send()
    lastUser = id
    countUnsent()
  })
  onNetworkChange(({ connected }) => connected && send(false))
  // The timer stands still while the phone sleeps.
  onAppShow(() => void (Date.now() >= pauseStart + pauseMs && send(false)))
  return send
}
