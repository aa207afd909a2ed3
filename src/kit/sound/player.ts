import type { Stop } from '../events'
import { createHook } from '../events'

const events = ['ready', 'play', 'pause', 'stop', 'ended', 'waiting', 'time', 'jump', 'error'] as const
export type PlayerEvent = typeof events[number]
type Hooks = Record<PlayerEvent, ReturnType<typeof createHook<[]>>>

const TICK_MS = 100

let silence = () => {}

/** One sound at a time: another one, or a recording, silences what plays. */
export const hush = () => silence()

/** Positions and lengths are seconds. */
export class Player {
  /** What the phone shows while this plays. */
  title = ''
  /** Where a new sound begins, and where `stop` returns to. */
  startTime = 0

  private readonly element = new Audio()
  private readonly silence = () => this.pause()
  private readonly hooks = Object.fromEntries(events.map(name => [name, createHook()])) as Hooks
  private address = ''
  private isReady = false
  private sought: number | undefined
  private stopping = false
  private ticker?: ReturnType<typeof setInterval>

  constructor() {
    const { element } = this
    element.preload = 'auto'
    element.onloadedmetadata = () => this.measure()
    element.onplay = () => this.begin()
    element.onpause = () => this.rest()
    element.onended = () => {
      if (!this.isReady)
        return
      this.emit('time')
      this.emit('ended')
    }
    element.onseeked = () => {
      this.emit('time')
      this.emit('jump')
    }
    element.onratechange = () => this.emit('jump')
    element.onwaiting = () => this.emit('waiting')
    element.onerror = () => this.emit('error')
  }

  get src() {
    return this.address
  }

  set src(address) {
    if (this.address)
      this.stop()
    // The element forgets the pause that it still had to report.
    this.stopping = false
    clearInterval(this.ticker)
    this.element.ondurationchange = null
    this.address = address
    this.isReady = false
    this.sought = undefined
    if (address)
      this.element.src = address
    else
      this.element.removeAttribute('src')
    this.element.load()
  }

  get rate() {
    return this.element.playbackRate
  }

  /** A new sound would fall back to the default rate, so both are set. */
  set rate(rate) {
    this.element.defaultPlaybackRate = this.element.playbackRate = rate
  }

  get autoplay() {
    return this.element.autoplay
  }

  set autoplay(autoplay) {
    this.element.autoplay = autoplay
  }

  get position() {
    return this.isReady ? this.element.currentTime : this.sought ?? this.startTime
  }

  /** 0 until it is known. */
  get duration() {
    return this.isReady && this.element.duration !== Infinity ? this.element.duration : 0
  }

  get paused() {
    return this.element.paused
  }

  /** Without a tap a browser may refuse: to the listeners that is a pause. */
  play(): void {
    if (!this.address)
      return this.emit('pause')
    this.element.play().catch((reason: DOMException) => reason.name === 'NotAllowedError' && this.emit('pause'))
  }

  pause(): void {
    this.element.pause()
  }

  stop(): void {
    this.stopping ||= !this.paused
    this.element.pause()
    this.seek(this.startTime)
    this.emit('stop')
  }

  seek(seconds: number): void {
    if (this.isReady)
      this.element.currentTime = seconds
    else
      this.sought = seconds
  }

  /** Ends the player for good. */
  release(): void {
    this.src = ''
  }

  on(event: PlayerEvent, fn: () => void): Stop {
    return this.hooks[event].on(fn)
  }

  private emit(event: PlayerEvent): void {
    this.hooks[event].run()
  }

  /** A sound that a browser has recorded does not say how long it is. The element learns this at the end of the sound, so it jumps there first, unless the sound is playing already. */
  private measure(): void {
    const { element } = this
    if (element.duration !== Infinity || !element.paused)
      return this.getReady()
    element.currentTime = Number.MAX_SAFE_INTEGER
    element.ondurationchange = () => {
      element.ondurationchange = null
      this.getReady()
    }
  }

  private getReady(): void {
    const start = this.position
    this.isReady = true
    if (start !== this.element.currentTime)
      this.element.currentTime = start
    this.emit('ready')
  }

  private begin(): void {
    if (silence !== this.silence)
      silence()
    silence = this.silence
    clearInterval(this.ticker)
    this.ticker = setInterval(() => this.emit('time'), TICK_MS)
    this.emit('play')
  }

  /** Browsers report a pause also when the sound is stopped or ends. Listeners hear `stop` or `ended` for that, and no pause. */
  private rest(): void {
    clearInterval(this.ticker)
    if (!this.stopping && !this.element.ended)
      this.emit('pause')
    this.stopping = false
  }
}

export const createPlayer = () => new Player()

/** For short sounds, such as chat voices. */
export const sharedPlayer = createPlayer()
