import type { Answer, Channel } from './channel'
import type { Command } from './commands'
import type { FoundBadge } from './radio'
import { createEventHook } from '@/kit/events'
import { logFailure, masked } from '../utils/log'
import { openChannel } from './channel'
import { getInitStatus, setInitStatus } from './commands'
import { openRadio } from './radio'

const SEARCH_MS = 10000

/** Two events: the badge reports something by itself, and the badge was disconnected. */
export const reported = createEventHook<[event: unknown]>()
export const lost = createEventHook<[name: string]>()

interface Connection { name: string, opened: Promise<boolean>, channel?: Channel }

/** The badge to which the app is connected or is just connecting. There is only one at a time. */
let current: Connection | undefined
/** Resolves when the last connection is completely closed. The next one waits for this, so that the end of the last one cannot disturb it. */
let closed: Promise<unknown> = Promise.resolve()
let endSearch = () => {}

/** Ends when the time is up, when `found` returns true, or when another search begins. */
export async function search(found: (badge: FoundBadge) => unknown, time = SEARCH_MS): Promise<void> {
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

/** Whether the app is connected to the badge with this name. Without a name, any badge counts. */
export const isConnected = (name = '') => Boolean(current?.channel) && (!name || current?.name === name)

/** False when the badge is not found, or was disconnected meanwhile. */
export function connect(name: string): Promise<boolean> {
  if (current?.name === name)
    return current.opened
  const next: Connection = { name, opened: disconnect().then(() => open(next)) }
  current = next
  return next.opened
}

async function open(connection: Connection): Promise<boolean> {
  const clearCurrent = () => {
    if (current === connection)
      current = undefined
  }
  try {
    let deviceId = ''
    if (current === connection)
      await search(badge => badge.name === connection.name && (deviceId = badge.deviceId))
    if (current === connection && deviceId) {
      connection.channel = await openChannel(deviceId, reported.run, () => {
        clearCurrent()
        lost.run(connection.name)
      })
      if (!getInitStatus())
        setInitStatus()
    }
  }
  finally {
    if (!connection.channel)
      clearCurrent()
  }
  return current === connection
}

/** Also ends an attempt to connect. */
export function disconnect(): Promise<unknown> {
  const previous = current
  if (previous) {
    current = undefined
    endSearch()
    closed = previous.opened.then(() => previous.channel?.close()).catch(error => logFailure('badge disconnect', error))
  }
  return closed
}

export async function sendCommand(command: Command, body?: unknown): Promise<Answer> {
  if (!current?.channel)
    throw new Error('no badge is connected')
  const answer = await current.channel.sendCommand(command, body)
  console.debug('badge', command.CMD, ...[body, answer].map(part => masked(part, ['key'])))
  return answer
}
