import type { Answer, Channel } from './channel'
import type { Command } from './commands'
import type { FoundBadge } from './radio'
import { createHook } from '@/kit/events'
import { logFailure, masked } from '../utils/log'
import { openChannel } from './channel'
import { getInitStatus, setInitStatus } from './commands'
import { openRadio } from './radio'

/** In ms. */
const SEARCH_TIME = 10000

/** What the badge says unasked, and that it has gone. */
export const told = createHook<[event: unknown]>()
export const lost = createHook<[name: string]>()

interface Connection { name: string, opened: Promise<boolean>, channel?: Channel }

/** The badge that the app is connected to, or on its way to: one at a time. */
let current: Connection | undefined
/** Done when the last link is closed for good: its end must not hit the next one. */
let closed: Promise<unknown> = Promise.resolve()
let endSearch = () => {}

/** Ends when the time is up, `found` answers true, or another search begins. */
export async function search(found: (badge: FoundBadge) => unknown, time = SEARCH_TIME): Promise<void> {
  const radio = await openRadio()
  let end = () => {}
  const ended = new Promise<void>(resolve => end = resolve)
  endSearch()
  endSearch = end
  let timer: ReturnType<typeof setTimeout> | undefined
  try {
    await radio.search(badge => found(badge) && end())
    timer = setTimeout(end, time)
    await ended
  }
  finally {
    clearTimeout(timer)
    if (endSearch === end)
      await radio.stopSearch()
  }
}

/** Any badge, or the one of that name. */
export const isConnected = (name = '') => Boolean(current?.channel) && (!name || current?.name === name)

/** False when the badge is not found, or was let go meanwhile. */
export function connect(name: string): Promise<boolean> {
  if (current?.name === name)
    return current.opened
  const own: Connection = { name, opened: disconnect().then(() => open(own)) }
  current = own
  return own.opened
}

async function open(own: Connection): Promise<boolean> {
  const drop = () => {
    if (current === own)
      current = undefined
  }
  try {
    let deviceId = ''
    if (current === own)
      await search(badge => badge.name === own.name && (deviceId = badge.deviceId))
    if (current === own && deviceId) {
      own.channel = await openChannel(deviceId, told.run, () => {
        drop()
        lost.run(own.name)
      })
      if (!getInitStatus())
        setInitStatus()
    }
  }
  finally {
    if (!own.channel)
      drop()
  }
  return current === own
}

/** Also ends an attempt to connect. */
export function disconnect(): Promise<unknown> {
  const left = current
  if (left) {
    current = undefined
    endSearch()
    closed = left.opened.then(() => left.channel?.close()).catch(error => logFailure('badge disconnect', error))
  }
  return closed
}

export async function ask(command: Command, body?: unknown): Promise<Answer> {
  if (!current?.channel)
    throw new Error('no badge is connected')
  const answer = await current.channel.ask(command, body)
  console.debug('badge', command.CMD, ...[body, answer].map(part => masked(part, ['key'])))
  return answer
}
