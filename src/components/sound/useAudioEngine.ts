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
  /** Loads the sound without playing it, unless it is already loaded. */
  prepare: () => void
  play: () => void
  pause: () => void
  toggle: () => void
  /** Stops the sound and returns to its start. */
  stop: () => void
  /** Moves to another position. The sound keeps playing, or stays paused. */
  seek: (seconds: number) => void
  setRate: (rate: number) => void
}

interface Options {
  /** Where the sound begins. */
  start?: () => number
  /** A player that several sounds share: it loads this sound only when the user plays it. Without it, the engine has its own player. */
  player?: ReturnType<typeof createPlayer>
  /** Called when the sound has been played to its end. */
  ended?: () => void
}

/** For each player: the sound that it has loaded. */
const attachedEngines = new WeakMap<object, AudioEngine>()

/** A sound with its state and its controls, for the component that plays it. It stops when that component is removed. */
export function useAudioEngine(url: () => string, { start = () => 0, player: common, ended }: Options = {}): AudioEngine {
  const player = common ?? createPlayer()
  const isAttached = () => attachedEngines.get(player) === engine
  let isRemoved = false

  function attach(): void {
    if (isAttached() || isRemoved)
      return
    const previous = attachedEngines.get(player)
    attachedEngines.delete(player)
    if (previous)
      previous.playing = false
    player.src = url()
    attachedEngines.set(player, engine)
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
    prepare: attach,
    play: () => {
      attach()
      // The user may have left the page before its recording had loaded.
      if (isAttached())
        player.play()
    },
    pause: () => isAttached() && player.pause(),
    toggle: () => engine.playing ? engine.pause() : engine.play(),
    stop: () => isAttached() && player.stop(),
    seek: (seconds) => {
      engine.position = Math.max(0, engine.duration ? Math.min(seconds, engine.duration) : seconds)
      if (isAttached())
        player.seek(engine.position)
    },
    setRate: (rate) => {
      engine.rate = rate
      if (isAttached())
        player.rate = rate
    },
  })

  const onPlayerEvent = (event: Parameters<typeof player.on>[0], fn: () => void) => player.on(event, () => isAttached() && fn())
  const syncPosition = () => engine.position = player.position
  onPlayerEvent('ready', () => Object.assign(engine, { ready: true, duration: player.duration }))
  onPlayerEvent('play', () => engine.playing = true)
  onPlayerEvent('pause', () => engine.playing = false)
  onPlayerEvent('time', syncPosition)
  onPlayerEvent('stop', () => {
    engine.playing = false
    syncPosition()
  })
  onPlayerEvent('ended', () => {
    engine.playing = false
    engine.seek(start())
    ended?.()
  })
  onPlayerEvent('error', () => {
    Object.assign(engine, { ready: false, failed: true, playing: false })
    // The next `play` loads the sound again.
    attachedEngines.delete(player)
  })

  /** Also empties the player. Otherwise a headset, a car or the lock screen could still play the sound after its page has closed, even after a sign-out. */
  function detach(): void {
    if (!isAttached())
      return
    player.release()
    attachedEngines.delete(player)
  }

  watch([url, start], () => {
    detach()
    Object.assign(engine, { ready: false, failed: false, position: start(), duration: 0 })
    if (!common && url())
      attach()
  }, { immediate: true })
  // A page that closes stays visible for a moment, but its sound has to stop at once.
  onUnload(engine.stop)
  onScopeDispose(() => {
    isRemoved = true
    common ? detach() : player.release()
  })
  return engine
}
