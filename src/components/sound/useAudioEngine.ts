import { onScopeDispose, reactive, watch } from 'vue'
import { onUnload } from '@/kit/pages'
import { createPlayer } from '@/kit/sound/player'

/** All times are in seconds. */
export interface AudioEngine {
  ready: boolean
  failed: boolean
  playing: boolean
  position: number
  duration: number
  rate: number
  /** Fetches the sound, if it is not there, without playing it. */
  prepare: () => void
  play: () => void
  pause: () => void
  toggle: () => void
  /** Back to where it began. */
  stop: () => void
  /** Plays on, or stays paused. */
  seek: (seconds: number) => void
  setRate: (rate: number) => void
}

interface Options {
  /** Where the sound begins. */
  start?: () => number
  /** One of the app's common players: it gets this sound when it is first played. Without it the engine has a player of its own. */
  player?: ReturnType<typeof createPlayer>
  /** Called when the sound has been played to its end. */
  ended?: () => void
}

/** For each player: the sound that it has loaded. */
const owners = new WeakMap<object, AudioEngine>()

/** A sound with its state and its controls, for the component that plays it. It stops when that component is removed. */
export function useAudioEngine(url: () => string, { start = () => 0, player: common, ended }: Options = {}): AudioEngine {
  const player = common ?? createPlayer()
  const isMine = () => owners.get(player) === engine

  function take(): void {
    if (isMine())
      return
    const former = owners.get(player)
    owners.delete(player)
    if (former)
      former.playing = false
    player.src = url()
    owners.set(player, engine)
    engine.failed = false
    player.startTime = start()
    player.rate = engine.rate
    player.seek(engine.position)
  }

  const engine: AudioEngine = reactive({
    ready: false,
    failed: false,
    playing: false,
    position: 0,
    duration: 0,
    rate: 1,
    prepare: take,
    play: () => {
      take()
      player.play()
    },
    pause: () => isMine() && player.pause(),
    toggle: () => engine.playing ? engine.pause() : engine.play(),
    stop: () => isMine() && player.stop(),
    seek: (seconds) => {
      engine.position = Math.max(0, engine.duration ? Math.min(seconds, engine.duration) : seconds)
      if (isMine())
        player.seek(engine.position)
    },
    setRate: (rate) => {
      engine.rate = rate
      if (isMine())
        player.rate = rate
    },
  })

  const hear = (event: Parameters<typeof player.on>[0], fn: () => void) => player.on(event, () => isMine() && fn())
  const follow = () => engine.position = player.position
  hear('ready', () => Object.assign(engine, { ready: true, duration: player.duration }))
  hear('play', () => engine.playing = true)
  hear('pause', () => engine.playing = false)
  hear('time', follow)
  hear('stop', () => {
    engine.playing = false
    follow()
  })
  hear('ended', () => {
    engine.playing = false
    engine.seek(start())
    ended?.()
  })
  hear('error', () => {
    Object.assign(engine, { ready: false, failed: true, playing: false })
    // The next play asks for the sound again.
    owners.delete(player)
  })

  function drop(): void {
    engine.stop()
    if (isMine())
      owners.delete(player)
  }

  watch([url, start], () => {
    drop()
    Object.assign(engine, { ready: false, failed: false, position: start(), duration: 0 })
    if (!common && url())
      take()
  }, { immediate: true })
  // A page that closes is still seen for a moment, but no longer heard.
  onUnload(engine.stop)
  onScopeDispose(() => common ? drop() : player.release())
  return engine
}
