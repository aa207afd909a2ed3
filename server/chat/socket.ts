import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import type { RawData, WebSocket } from 'ws'
import type { CallFrame, CallIn } from '@/api/chat'
import { WebSocketServer } from 'ws'
import { CHAT_PATH } from '@/api/chat'
import { refuse, settle } from '../http'
import { CHAT_APP, profileOf, signatureOf } from '../world/accounts'
import { conversationOf, historyOf, lastSequence, roomsOf, seenBy } from '../world/chat'
import { answers } from './answers'
import { leaveLine, takeLine, tell } from './lines'
import '../world/conversations'

const server = new WebSocketServer({ noServer: true, maxPayload: 2 ** 18 })

/** Upgrades for others, such as the development server's own, are left to them. */
export function openSocket(request: IncomingMessage, socket: Duplex, head: Buffer): void {
  if (new URL(request.url!, 'http://local').pathname === CHAT_PATH)
    server.handleUpgrade(request, socket, head, serve)
}

function readFrame(data: RawData): CallFrame | undefined {
  try {
    return JSON.parse(String(data))
  }
  catch {}
}

function serve(line: WebSocket): void {
  let me = ''
  line.on('message', async (data) => {
    const frame = readFrame(data)
    if (!frame)
      return line.close()
    const { id, name, input } = frame
    const envelope = await settle(`chat ${name}`, () => {
      if (name === 'login')
        return profileOf(me = signIn(line, input as CallIn<'login'>))
      if (!me || !Object.hasOwn(answers, name))
        refuse('请重新登录')
      return answers[name](input as never, me)
    })
    line.send(JSON.stringify({ ...envelope, id, at: lastSequence() }))
  })
  line.on('close', () => leaveLine(me, line))
  line.on('error', () => line.terminate())
}

/** The conversations come first, then what this client has missed: both are there when the sign-in is answered. */
function signIn(line: WebSocket, { appKey, accId, token, after }: CallIn<'login'>): string {
  if (appKey !== CHAT_APP || token !== signatureOf(accId))
    refuse('聊天登录已失效')
  takeLine(accId, line)
  const rooms = roomsOf(accId)
  tell(accId, 'CONVERSATION_LIST_UPDATED', rooms.map(room => conversationOf(accId, room)))
  const missed = after === undefined ? [] : rooms.flatMap(room => historyOf(accId, room).filter(({ sequence }) => sequence > after).map(message => seenBy(accId, room, message)))
  if (missed.length)
    tell(accId, 'MESSAGE_RECEIVED', missed)
  return accId
}
