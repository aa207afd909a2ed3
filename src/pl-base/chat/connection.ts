import type { ChatCredentials } from '@/api/account'
import type { CallFrame, CallIn, CallName, CallOut, Message, ServerEvents, ServerFrame, UserProfile } from '@/api/chat'
import type { Envelope } from '@/api/endpoint'
import type { Stop } from '@/kit/events'
import { CHAT_PATH } from '@/api/chat'
import { succeeded } from '@/api/endpoint'
import { isAppHidden, onAppShow } from '@/kit/app'
import { getNetworkType, normalizeData, onNetworkChange } from '@/kit/network'
import { appConfig } from '../config'

const ANSWER_MS = 10000
const RETRY_MS = { first: 1000, last: 60000 }
const HEARTBEAT_MS = 30000
/** A connection that breaks sooner may have been too much for the server. */
const LASTING_MS = 5000

const noAnswer = { code: '-1', message: 'no connection to the chat server' }

function address(): URL {
  const url = new URL(appConfig.pellow + CHAT_PATH, location.href)
  url.protocol = url.protocol.replace('http', 'ws')
  return url
}

/** Gives a message without a payload an empty one, so that pages can read its fields. */
function withPayload(_: string, value?: Partial<Message>) {
  return value?.type?.endsWith?.('Elem') ? { ...value, payload: value.payload ?? {} } : value
}

/** Only the frame's `data` is normalized. The frame's own id must stay a number, or the answer could not be matched with its call. */
function read(text: string): ServerFrame {
  const frame = JSON.parse(text, withPayload)
  return { ...frame, data: normalizeData(frame.data) }
}

function every(ms: number, run: () => void): Stop {
  const timer = setInterval(run, ms)
  return () => clearInterval(timer)
}

interface Events extends ServerEvents {
  /** The signed-in user. */
  SDK_READY: UserProfile
  SDK_NOT_READY: undefined
  NET_STATE_CHANGE: { state: 'connected' | 'disconnected' }
}
export type ConnectionEvent = { [Name in keyof Events]: { name: Name, data: Events[Name] } }[keyof Events]

export type Connection = ReturnType<typeof createConnection>

/**
 * The connection to the chat server. After `enter`, it reconnects by itself when the network was lost or the server has
 * refused the login, but only while the app is shown. Then it signs in the user who is signed in to the app at that time.
 * After a refusal, it first calls `renewCredentials`. While there is no connection, calls reject at once, unless the app is
 * hidden. If the server refuses a call, users see its `msg`. `enter` resolves after the events `CONVERSATION_LIST_UPDATED`
 * and `SDK_READY`. Otherwise, a page that opens in between would sign in again.
 */
export function createConnection(credentials: () => Partial<ChatCredentials>, renewCredentials: () => Promise<unknown>) {
  let onEvent: (event: ConnectionEvent) => void = () => {}
  const waiting = new Map<number, (reply?: Envelope) => void>()
  let socket: WebSocket | undefined
  let entering: Promise<Envelope<CallOut<'login'>>> | undefined
  let retryTimer: ReturnType<typeof setTimeout>
  let retryDelayMs = RETRY_MS.first
  let lastId = 0
  let lastFrameTime = 0
  /** When the last sign-in has succeeded. */
  let readyTime = Infinity
  let lastServerTime: number | undefined
  let isRefused = false
  let stops: Stop[] = []

  function ask<Name extends CallName>(name: Name, input: CallIn<Name>): Promise<Envelope<CallOut<Name>>> {
    const id = ++lastId
    const send = () => socket?.send(JSON.stringify({ id, name, input } satisfies CallFrame))
    return new Promise((resolve, reject) => {
      // No answer in time means that the connection is dead, even if the browser still says that it is open.
      const silence = setTimeout(disconnect, ANSWER_MS)
      waiting.set(id, (reply) => {
        clearTimeout(silence)
        waiting.delete(id)
        if (reply)
          resolve(reply as Envelope<CallOut<Name>>)
        else
          reject(noAnswer)
      })
      if (socket?.readyState === WebSocket.CONNECTING)
        socket.onopen = send
      else
        send()
    })
  }

  function handleFrame(frame: ServerFrame): void {
    lastFrameTime = Date.now()
    lastServerTime = frame.at
    if ('id' in frame)
      return waiting.get(frame.id)?.(frame)
    if (frame.name === 'KICKED_OUT')
      close()
    onEvent(frame)
  }

  function closeSocket(): void {
    clearTimeout(retryTimer)
    const closedSocket = socket
    socket = entering = undefined
    if (closedSocket) {
      closedSocket.onclose = closedSocket.onmessage = null
      closedSocket.close()
    }
    waiting.forEach(settle => settle())
  }

  function disconnect(): void {
    if (!socket)
      return
    closeSocket()
    // Only a connection that has lasted makes the next pause short again: a server that breaks down under the logins needs time.
    if (Date.now() - readyTime > LASTING_MS)
      retryDelayMs = RETRY_MS.first
    // A server that restarts loses all phones at once. They must not all come back at once.
    retryTimer = setTimeout(reconnect, retryDelayMs * (0.5 + Math.random()))
    retryDelayMs = Math.min(retryDelayMs * 2, RETRY_MS.last)
    onEvent({ name: 'NET_STATE_CHANGE', data: { state: 'disconnected' } })
    onEvent({ name: 'SDK_NOT_READY', data: undefined })
  }

  async function reconnect(): Promise<void> {
    const isOnline = await getNetworkType() !== 'none'
    // Each sign-in ends the chat on the user's other devices. So an app that nobody looks at waits until it is shown.
    if (!isOnline || !stops.length || socket || isAppHidden())
      return
    if (isRefused)
      await renewCredentials()
    if (stops.length && !socket)
      await enter().catch(() => {})
  }

  async function signIn(): Promise<Envelope<CallOut<'login'>>> {
    const { appKey, accId, token } = credentials()
    if (!appKey || !accId || !token)
      throw noAnswer
    lastFrameTime = Date.now()
    readyTime = Infinity
    socket = new WebSocket(address())
    socket.onclose = disconnect
    socket.onmessage = ({ data }) => handleFrame(read(data))
    const reply = await ask('login', { appKey, accId, token, after: lastServerTime })
    isRefused = !succeeded(reply)
    if (isRefused) {
      disconnect()
      return reply
    }
    readyTime = Date.now()
    onEvent({ name: 'NET_STATE_CHANGE', data: { state: 'connected' } })
    onEvent({ name: 'SDK_READY', data: reply.data })
    return reply
  }

  function enter() {
    if (!stops.length)
      stops = [onAppShow(checkLink), onNetworkChange(({ connected }) => connected ? checkLink() : disconnect()), every(HEARTBEAT_MS, ping)]
    // A second sign-in would end the one that is under way, and with it the calls that wait for it. One that has long heard nothing may hang in a network that the phone has left.
    if (socket && readyTime === Infinity && Date.now() - lastFrameTime < ANSWER_MS / 2)
      return entering!
    closeSocket()
    return entering = signIn()
  }

  async function call<Name extends CallName>(name: Name, input: CallIn<Name>): Promise<Envelope<CallOut<Name>>> {
    // The user has left the app while a picture was being uploaded. Its message must still go out.
    if (!socket && stops.length && isAppHidden())
      await enter().catch(() => {})
    if (!succeeded(await entering) || !socket)
      throw noAnswer
    return ask(name, input)
  }

  /** Waits until the current sign-in has succeeded or failed. */
  const settled = () => Promise.allSettled([entering])

  const ping = () => void (socket && call('heartbeat', undefined).catch(() => {}))

  /** After a phone has slept or changed its network, the connection may be dead though it looks open. It is tested or replaced at once, so that the next message need not wait for a time limit. */
  function checkLink(): void {
    if (socket && Date.now() - lastFrameTime < HEARTBEAT_MS + ANSWER_MS)
      return ping()
    // Earlier failures say nothing about the network that the phone has now.
    retryDelayMs = RETRY_MS.first
    disconnect()
    reconnect()
  }

  function close(): void {
    stops.splice(0).forEach(stop => stop())
    closeSocket()
  }

  return { enter, settled, call, close, listen: (listener: typeof onEvent) => void (onEvent = listener) }
}
