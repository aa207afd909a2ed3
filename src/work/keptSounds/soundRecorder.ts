import type { KeptSound, SoundShelf } from './soundShelf'
import type { KeptFile, Recorded, RecordOptions, Take } from '@/kit/sound/recorder'
import { record, resumeRecording, takes } from '@/kit/sound/recorder'
import { isDoneElsewhere } from '@/kit/windows'
import { logFailure } from '@/pl-base/utils/log'
import { getUserInfoSync } from '@/pl-base/utils/storage'

const LONGEST = 180 * 60

interface Told<Sound> {
  begun: (sound: Sound) => void
  kept: (sound: Sound) => void
  lost: () => void
}

/** Makes recordings that go on while the user opens other pages, and lists them on `shelf`. The names of their files begin with `use`. */
export function soundRecorder<Sound extends KeptSound>(use: string, shelf: SoundShelf<Sound>, { begun, kept, lost }: Told<Sound>) {
  let take: Take | undefined
  let ended = Promise.resolve()
  let end = () => {}

  const nameOf = ({ id }: Sound) => `${use}-${id}`

  const optionsFor = (sound: Sound): RecordOptions => ({
    max: LONGEST,
    keep: true,
    keepAs: nameOf(sound),
    notice: '正在录音中,不要关闭应用',
    done: ({ file, ms }: Recorded<KeptFile>) => {
      kept(shelf.remember({ ...sound, file: file.name, ms }))
      end()
    },
    failed: (error) => {
      logFailure(`${use} record`, error)
      shelf.forget(sound)
      lost()
      end()
    },
  })

  /** The file was begun between the time when the user asked for it, which is the id, and `startTime`. */
  const keepEnded = async (sound: Sound) => (await takes()).keepEnded(nameOf(sound), Number(sound.id), sound.startTime)

  function goOn(sound: Sound, running: Take): void {
    take = running
    ended = new Promise(resolve => end = resolve)
    begun(shelf.remember(sound))
  }

  return {
    /** Rejects like `record`. */
    begin: async (about: Omit<Sound, keyof KeptSound>): Promise<void> => {
      const sound = { ...about, id: String(Date.now()), userId: getUserInfoSync().id ?? '', startTime: Date.now() } as Sound
      const running = await record(optionsFor(sound))
      sound.startTime = Date.now()
      goOn(sound, running)
    },

    /** Resolves once the running recording is stored on the phone, or lost. */
    stop: (): Promise<void> => {
      take?.stop()
      return ended
    },

    /** Stops the recording and deletes it. */
    drop: (sound: Sound): void => {
      take?.cancel()
      shelf.forget(sound)
      end()
    },

    /** After a new start of the app: takes over what the phone still records, keeps what ended with the app, and tells of each. */
    carryOn: async (tell: (fate: 'running' | 'ended' | 'lost') => void): Promise<void> => {
      for (const sound of shelf.all().filter(({ file }) => !file)) {
        const since = Math.max(0, Date.now() - sound.startTime) / 1000
        const running = await resumeRecording(since, optionsFor(sound)).catch(error => logFailure('resume', error))
        const found = running ? undefined : await keepEnded(sound).catch(error => logFailure('ended record', error))
        if (running)
          goOn(sound, running)
        else if (found)
          shelf.remember({ ...sound, ...found })
        else if (await isDoneElsewhere(nameOf(sound)))
          continue
        else
          shelf.forget(sound)
        tell(running ? 'running' : found ? 'ended' : 'lost')
      }
    },
  }
}
