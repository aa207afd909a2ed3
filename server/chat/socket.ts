import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import type { RawData, WebSocket } from 'ws'
import type { CallFrame, CallIn } from '@/api/chat'
import { WebSocketServer } from 'ws'
import { CHAT_PATH } from '@/api/chat'
import { chatSession } from '../account/sessions'
import { parseRequest } from '../core/body'
import { refuse, settle } from '../core/http'
import { CHAT_APP, personIdOf, profileOf } from './accounts'
import { conversationOf, historyOf, lastSequence, roomsOf, seenBy } from './chat'
import { leaveLine, send, takeLine, tell } from './lines'
import { answers } from './socketAnswers'
import './conversations'

const server = new WebSocketServer({ noServer: true, maxPayload: 2 ** 18 })

/** False for upgrades that are for others. */
export function openSocket(request: IncomingMessage, socket: Duplex, head: Buffer): boolean {
  const isOurs = request.url!.split('?')[0] === CHAT_PATH
  if (isOurs)
    server.handleUpgrade(request, socket, head, serve)
  return isOurs
}

const ROUND_MS = 30000
const PATIENCE_MS = 45000
/** When a signed-in client last answered on each connection. A new connection counts as answered, so that the client has time to sign in. */
const aliveAt = new WeakMap<WebSocket, number>()

setInterval(() => {
  for (const line of server.clients) {
    if (aliveAt.get(line)! < Date.now() - PATIENCE_MS)
      line.terminate()
    else
      line.ping()
  }
}, ROUND_MS).unref()

function readFrame(data: RawData): CallFrame | undefined {
  try {
    const frame = parseRequest(String(data)) as Partial<CallFrame> | null
    return typeof frame?.id === 'number' && typeof frame.name === 'string' ? frame as CallFrame : undefined
  }
  catch {}
}

function serve(line: WebSocket): void {
  let me = ''
  let leave = () => {}
  aliveAt.set(line, Date.now())
  line.on('pong', () => me && aliveAt.set(line, Date.now()))
  line.on('message', async (data) => {
    const frame = readFrame(data)
    if (!frame)
      return line.close()
    const { id, name, input } = frame
    const envelope = await settle(`chat ${name}`, () => {
      if (name === 'login') {
        leave()
        me = ''
        leave = signIn(line, input as CallIn<'login'>)
        return profileOf(me = (input as CallIn<'login'>).accId)
      }
      if (!me || !Object.hasOwn(answers, name))
        refuse('请重新登录')
      return answers[name](input as never, me)
    })
    send(line, { ...envelope, id, at: lastSequence() })
  })
  line.on('close', () => leave())
  line.on('error', () => line.terminate())
}

/**
 * First sends the messages that the client has missed, then its conversations. If the connection breaks in between, the next sign-in
 * sends the conversations again. The client gets both before the answer to its sign-in. Returns the function that signs it out.
 */
function signIn(line: WebSocket, { appKey, accId, token, after = Infinity }: CallIn<'login'>): () => void {
  const session = chatSession(personIdOf(accId), token)
  if (appKey !== CHAT_APP || !session)
    refuse('聊天登录已失效')
  const end = () => line.terminate()
  session.ends.add(end)
  takeLine(accId, token, line)
  const rooms = roomsOf(accId)
  const missed = rooms.flatMap(room => historyOf(accId, room)
    .filter(({ sequence }) => sequence > after)
    .map(message => seenBy(accId, room, message)))
  if (missed.length)
    tell(accId, 'MESSAGE_RECEIVED', missed)
  tell(accId, 'CONVERSATION_LIST_UPDATED', rooms.map(room => conversationOf(accId, room)))
  return () => {
    session.ends.delete(end)
    leaveLine(accId, line)
  }
}
