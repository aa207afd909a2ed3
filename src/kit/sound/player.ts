import type { Stop } from '../events'
import { createEventHook } from '../events'

const events = ['ready', 'play', 'pause', 'stop', 'ended', 'waiting', 'time', 'jump', 'error'] as const
export type PlayerEvent = typeof events[number]
type Hooks = Record<PlayerEvent, ReturnType<typeof createEventHook<[]>>>

const TICK_MS = 100

let current: HTMLMediaElement | undefined

/** Pauses the current sound, for example before a recording. When a new sound starts, the player does this by itself. */
export const pausePlayback = () => current?.pause()

function takeTurn(element: HTMLMediaElement): void {
  if (current !== element)
    pausePlayback()
  current = element
}

// Videos play without a `Player`, for example in an answer of the assistant.
document.addEventListener('play', ({ target }) => (target as HTMLMediaElement).muted || takeTurn(target as HTMLMediaElement), true)

/** Positions and lengths are seconds. */
export class Player {
  /** Shown on the phone's lock screen. */
  title = ''
  /** Where a new sound begins, and where `stop` returns to. */
  startTime = 0

  private readonly element = new Audio()
  private readonly hooks = Object.fromEntries(events.map(name => [name, createEventHook()])) as Hooks
  private address = ''
  private isReady = false
  private pendingPosition: number | undefined
  private isStopping = false
  private ticker?: ReturnType<typeof setInterval>

  constructor() {
    const { element } = this
    element.preload = 'auto'
    element.onloadedmetadata = () => this.findDuration()
    element.onplay = () => this.handlePlay()
    element.onpause = () => this.handlePause()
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
    element.onerror = () => {
      this.emit('error')
      // An element that has failed still counts as playing.
      this.stop()
    }
  }

  get src() {
    return this.address
  }

  set src(address) {
    if (this.address)
      this.stop()
    // When its source changes, the element no longer reports the pause that `stop` has caused.
    this.isStopping = false
    clearInterval(this.ticker)
    this.element.ondurationchange = null
    this.address = address
    this.isReady = false
    this.pendingPosition = undefined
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
    return this.isReady ? this.element.currentTime : this.pendingPosition ?? this.startTime
  }

  /** 0 until it is known. */
  get duration() {
    return this.isReady && this.element.duration !== Infinity ? this.element.duration : 0
  }

  get paused() {
    return this.element.paused
  }

  /** Without a tap, a browser may refuse to play. Then the listeners for `pause` are called. */
  play(): void {
    if (!this.address)
      return this.emit('pause')
    this.element.play().catch((reason: DOMException) => reason.name === 'NotAllowedError' && this.emit('pause'))
  }

  pause(): void {
    this.element.pause()
  }

  stop(): void {
    this.isStopping ||= !this.paused
    this.element.pause()
    this.seek(this.startTime)
    this.emit('stop')
  }

  seek(seconds: number): void {
    if (this.isReady)
      this.element.currentTime = seconds
    else
      this.pendingPosition = seconds
  }

  /** Call this when the player is no longer needed. */
  release(): void {
    this.src = ''
  }

  on(event: PlayerEvent, fn: () => void): Stop {
    return this.hooks[event].on(fn)
  }

  private emit(event: PlayerEvent): void {
    this.hooks[event].run()
  }

  /** A file that a browser has recorded does not contain its duration. The element finds the duration at the end of the sound, so it jumps there first, unless the sound is already playing. */
  private findDuration(): void {
    const { element } = this
    if (element.duration !== Infinity || !element.paused)
      return this.markReady()
    element.currentTime = Number.MAX_SAFE_INTEGER
    element.ondurationchange = () => {
      element.ondurationchange = null
      this.markReady()
    }
  }

  private markReady(): void {
    const start = this.position
    this.isReady = true
    if (start !== this.element.currentTime)
      this.element.currentTime = start
    this.emit('ready')
  }

  private handlePlay(): void {
    takeTurn(this.element)
    clearInterval(this.ticker)
    this.ticker = setInterval(() => this.emit('time'), TICK_MS)
    this.emit('play')
  }

  /** Browsers also report a pause when the sound is stopped or ends. Then the listeners for `stop` or `ended` are called, but not those for `pause`. */
  private handlePause(): void {
    clearInterval(this.ticker)
    if (!this.isStopping && !this.element.ended)
      this.emit('pause')
    this.isStopping = false
  }
}

export const createPlayer = () => new Player()

/** For short sounds, such as chat voices. */
export const sharedPlayer = createPlayer()
