import type { Plugin } from '@capacitor/core'
import type { MediaSessionAction } from '@capgo/capacitor-media-session'
import { platform } from '../native'
import { createPlayer } from './player'

/** For recordings. It goes on playing while the phone is locked, and the lock screen shows its title and buttons. */
export const backgroundPlayer = createPlayer()

const actions: Partial<Record<MediaSessionAction, (details: { seekTime?: number | null }) => void>> = {
  // A headset or a car may send this long after the sound's page has closed.
  play: () => backgroundPlayer.src && backgroundPlayer.play(),
  pause: () => backgroundPlayer.pause(),
  stop: () => backgroundPlayer.stop(),
  seekto: ({ seekTime }) => backgroundPlayer.seek(seekTime ?? 0),
}

let lockScreenState: 'none' | 'paused' | 'playing' = 'none'
let hasIphoneListener = false

async function updateLockScreen(playbackState: typeof lockScreenState): Promise<void> {
  lockScreenState = playbackState
  try {
    const { MediaSession } = await import('@capgo/capacitor-media-session')
    const { src, title, duration, position, rate } = backgroundPlayer
    await MediaSession.setMetadata({ title: src && title })
    await MediaSession.setPositionState({ duration, playbackRate: rate, position: Math.min(position, duration) })
    await MediaSession.setPlaybackState({ playbackState })
    // An iPhone reports the pressed button through an event. The event arrives once for each earlier call of `setActionHandler`, so each handler is set only once.
    if (platform === 'ios') {
      if (hasIphoneListener)
        return
      hasIphoneListener = true
      await (MediaSession as unknown as Plugin).addListener('actionHandler', ({ action, seekTime }) => actions[action as MediaSessionAction]?.({ seekTime }))
    }
    for (const [action, run] of Object.entries(actions))
      await MediaSession.setActionHandler({ action: action as MediaSessionAction }, run)
  }
  catch (error) {
    console.warn('lock screen', error)
  }
}

let idleTimer: ReturnType<typeof setTimeout>

/** Waits a second, because another sound may follow at once. If an app removes its player and shows it again while the phone is locked, Android ends the app. */
function clearLockScreenSoon(): void {
  clearTimeout(idleTimer)
  idleTimer = setTimeout(() => backgroundPlayer.paused && updateLockScreen('none'), 1000)
}

backgroundPlayer.on('play', () => updateLockScreen('playing'))
backgroundPlayer.on('ready', () => !backgroundPlayer.paused && updateLockScreen('playing'))
// The lock screen counts the time by itself, from the last position and speed that the app has set.
backgroundPlayer.on('jump', () => lockScreenState !== 'none' && updateLockScreen(lockScreenState))
backgroundPlayer.on('pause', () => updateLockScreen('paused'))
backgroundPlayer.on('stop', clearLockScreenSoon)
backgroundPlayer.on('ended', clearLockScreenSoon)
