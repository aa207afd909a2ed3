import type { KeptSound, SoundStore } from './soundStore'
import type { ActiveRecording, Recorded, RecordOptions, SavedFile } from '@/kit/sound/recorder'
import { loadRecorder, record, resumeRecording } from '@/kit/sound/recorder'
import { isLockedElsewhere } from '@/kit/windowLock'
import { logFailure } from '@/pl-base/utils/log'
import { getUserInfoSync } from '@/pl-base/utils/storage'

const MAX_SECONDS = 180 * 60

interface Events<Sound> {
  onStart: (sound: Sound) => void
  onSaved: (sound: Sound) => void
  onLost: () => void
}

/** Makes recordings that go on while the user opens other pages, and lists them in `store`. The names of their files begin with `use`. */
export function soundRecorder<Sound extends KeptSound>(use: string, store: SoundStore<Sound>, { onStart, onSaved, onLost }: Events<Sound>) {
  let activeRecording: ActiveRecording | undefined
  let ended = Promise.resolve()
  let end = () => {}

  const nameOf = ({ id }: Sound) => `${use}-${id}`

  const optionsFor = (sound: Sound): RecordOptions => ({
    maxSeconds: MAX_SECONDS,
    inBackground: true,
    saveAs: nameOf(sound),
    notice: '正在录音中,不要关闭应用',
    done: ({ file, ms }: Recorded<SavedFile>) => {
      onSaved(store.save({ ...sound, file: file.name, ms }))
      end()
    },
    failed: (error) => {
      logFailure(`${use} record`, error)
      store.remove(sound)
      onLost()
      end()
    },
  })

  /** The file was created between two times: `id`, when the user asked for the recording, and `startTime`. */
  const recoverRecording = async (sound: Sound) => (await loadRecorder()).recoverRecording(nameOf(sound), Number(sound.id), sound.startTime)

  function setRunning(sound: Sound, running: ActiveRecording): void {
    activeRecording = running
    ended = new Promise(resolve => end = resolve)
    onStart(store.save(sound))
  }

  return {
    /** Rejects like `record`. */
    begin: async (about: Omit<Sound, keyof KeptSound>): Promise<void> => {
      const sound = { ...about, id: String(Date.now()), userId: getUserInfoSync().id ?? '', startTime: Date.now() } as Sound
      const running = await record(optionsFor(sound))
      sound.startTime = Date.now()
      setRunning(sound, running)
    },

    /** Resolves once the running recording is stored on the phone, or lost. */
    stop: (): Promise<void> => {
      activeRecording?.stop()
      return ended
    },

    discard: (sound: Sound): void => {
      activeRecording?.cancel()
      store.remove(sound)
      end()
    },

    /** After a restart of the app: takes over a recording that the phone has continued, and keeps those that have ended with the app. Calls `tell` with the outcome of each recording, except for those of another window. */
    resume: async (tell: (outcome: 'running' | 'ended' | 'lost') => void): Promise<void> => {
      for (const sound of store.all().filter(({ file }) => !file)) {
        const since = Math.max(0, Date.now() - sound.startTime) / 1000
        const running = await resumeRecording(since, optionsFor(sound)).catch(error => logFailure('resume', error))
        const recovered = running ? undefined : await recoverRecording(sound).catch(error => logFailure('ended record', error))
        if (running)
          setRunning(sound, running)
        else if (recovered)
          store.save({ ...sound, ...recovered })
        else if (await isLockedElsewhere(nameOf(sound)))
          continue
        else
          store.remove(sound)
        tell(running ? 'running' : recovered ? 'ended' : 'lost')
      }
    },
  }
}
