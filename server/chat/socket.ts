import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import type { RawData, WebSocket } from 'ws'
import type { CallFrame, CallIn } from '@/api/chat'
import { WebSocketServer } from 'ws'
import { CHAT_PATH } from '@/api/chat'
import { chatSession } from '../account/sessions'
import { parseRequest } from '../core/body'
import { refuse, wrapInEnvelope } from '../core/http'
import { CHAT_APP, personIdOf, profileOf } from './accounts'
import { conversationOf, historyOf, lastSequence, roomsOf, toClientMessage } from './chat'
import { addConnection, removeConnection, sendEvent, sendFrame } from './connections'
import { answers } from './socketAnswers'
import './conversations'

const server = new WebSocketServer({ noServer: true, maxPayload: 2 ** 18 })

/** Returns false if the request isn't for the chat. */
export function openSocket(request: IncomingMessage, socket: Duplex, head: Buffer): boolean {
  const isOurs = request.url!.split('?')[0] === CHAT_PATH
  if (isOurs)
    server.handleUpgrade(request, socket, head, serve)
  return isOurs
}

const PING_INTERVAL_MS = 30000
const ANSWER_TIMEOUT_MS = 45000
/** When a signed-in client last answered on each connection. A new connection counts as answered, so that the client has time to sign in. */
const aliveAt = new WeakMap<WebSocket, number>()

setInterval(() => {
  for (const client of server.clients) {
    if (aliveAt.get(client)! < Date.now() - ANSWER_TIMEOUT_MS)
      client.terminate()
    else
      client.ping()
  }
}, PING_INTERVAL_MS).unref()

function readFrame(data: RawData): CallFrame | undefined {
  try {
    const frame = parseRequest(String(data)) as Partial<CallFrame> | null
    return typeof frame?.id === 'number' && typeof frame.name === 'string' ? frame as CallFrame : undefined
  }
  catch {}
}

function serve(client: WebSocket): void {
  let me = ''
  let signOut = () => {}
  aliveAt.set(client, Date.now())
  client.on('pong', () => me && aliveAt.set(client, Date.now()))
  client.on('message', async (data) => {
    const frame = readFrame(data)
    if (!frame)
      return client.close()
    const { id, name, input } = frame
    const envelope = await wrapInEnvelope(`chat ${name}`, () => {
      if (name === 'login') {
        signOut()
        me = ''
        signOut = signIn(client, input as CallIn<'login'>)
        return profileOf(me = (input as CallIn<'login'>).accId)
      }
      if (!me || !Object.hasOwn(answers, name))
        refuse('请重新登录')
      return answers[name](input as never, me)
    })
    sendFrame(client, { ...envelope, id, at: lastSequence() })
  })
  client.on('close', () => signOut())
  client.on('error', () => client.terminate())
}

/**
 * First sends the messages that the client has missed, then its conversations. If the connection breaks in between, the next sign-in
 * sends the conversations again. The client gets both before the answer to its sign-in. Returns the function that signs it out.
 */
function signIn(client: WebSocket, { appKey, accId, token, after = Infinity }: CallIn<'login'>): () => void {
  const session = chatSession(personIdOf(accId), token)
  if (appKey !== CHAT_APP || !session)
    refuse('聊天登录已失效')
  const end = () => client.terminate()
  session.endListeners.add(end)
  addConnection(accId, token, client)
  const rooms = roomsOf(accId)
  const missed = rooms.flatMap(room => historyOf(accId, room)
    .filter(({ sequence }) => sequence > after)
    .map(message => toClientMessage(accId, room, message)))
  if (missed.length)
    sendEvent(accId, 'MESSAGE_RECEIVED', missed)
  sendEvent(accId, 'CONVERSATION_LIST_UPDATED', rooms.map(room => conversationOf(accId, room)))
  return () => {
    session.endListeners.delete(end)
    removeConnection(accId, client)
  }
}
