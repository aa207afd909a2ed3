import type { KeptSound, SoundShelf } from './soundShelf'
import type { Uploaded } from '@/pl-base/utils/sliceFile'
import { succeeded } from '@/api/endpoint'
import { onAppShow } from '@/kit/app'
import { onNetwork } from '@/kit/network'
import { afterJump } from '@/kit/pages'
import { keptRecording } from '@/kit/sound/keptRecordings'
import { isDoneElsewhere, oneWindow } from '@/kit/windows'
import { isInside } from '@/pl-base/session/waiting'
import { MIB, sliceFileUpload } from '@/pl-base/utils/sliceFile'
import { getUserInfoSync } from '@/pl-base/utils/storage'

type StoredSound<Sound> = Sound & { stored: Uploaded }

/** Uploads the file of a recording, and notes that on the shelf, so that later tries don't upload it again. Rejects when the upload fails or the file is gone. */
export function storeSound<Sound extends KeptSound>(
  shelf: SoundShelf<Sound>,
  { id }: Sound,
  arrived?: (share: string) => void,
): Promise<StoredSound<Sound>> {
  return oneWindow(`store sound ${id}`, async () => {
    const find = () => shelf.all().find(sound => sound.id === id)
    const sound = find()
    if (sound?.stored)
      return sound as StoredSound<Sound>
    const file = sound && await keptRecording(sound.file!)
    if (!file) {
      if (sound && !await isDoneElsewhere(sound.file!))
        shelf.forget(sound)
      throw new Error('the recording is gone')
    }
    const sent = await sliceFileUpload({ file, fileSize: MIB, retry: 4, stepCallback: arrived })
    // A failure may bring data too: why it failed.
    if (!succeeded(sent) || !sent.data)
      throw sent
    const done = { ...sound, stored: sent.data }
    // A recording that was deleted during its upload must not come back.
    if (find())
      shelf.remember(done)
    return done
  })
}

/** Removes a recording from the phone. Call it once the server has the file and knows what it is. */
export async function clearSound<Sound extends KeptSound>(shelf: SoundShelf<Sound>, sound: Sound): Promise<void> {
  shelf.forget(sound)
  const file = await keptRecording(sound.file!).catch(() => undefined)
  file?.remove()
}

/** Time until the next try after a failure, in ms. */
const PAUSE = 5 * 60000

/**
 * Calls `sendAll` until nothing is left to send: every few minutes, and when a user signs in, the network returns
 * or the app is opened again. `isAsked` is false for tries that the app makes by itself, except after a login: the
 * user need not see their failures.
 */
export function keepSending(deed: string, sendAll: (isAsked: boolean) => Promise<void>, countLeft: () => number) {
  let sending: Promise<void> | undefined
  let again: ReturnType<typeof setTimeout>

  function send(isAsked = true): Promise<void> {
    countLeft()
    return sending ??= oneWindow(deed, () => sendAll(isAsked)).finally(() => {
      sending = undefined
      clearTimeout(again)
      if (countLeft())
        again = setTimeout(send, PAUSE, false)
    })
  }

  let lastUser = ''
  afterJump(() => {
    const { id = '' } = isInside() ? getUserInfoSync() : {}
    if (id && id !== lastUser)
      send()
    lastUser = id
    countLeft()
  })
  onNetwork(({ connected }) => connected && send(false))
  onAppShow(() => void send(false))
  return send
}
