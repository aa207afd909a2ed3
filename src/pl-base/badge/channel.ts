import type { Command } from './commands'
import type { Message } from './frames'
import { timeLimit } from './commands'
import { createReader, toPackets } from './frames'
import { openRadio } from './radio'

export interface Answer { outcome: number, data: any }

export interface Channel {
  /** Rejects if the badge is disconnected, or does not answer in time. */
  sendCommand: (command: Command, body?: unknown) => Promise<Answer>
  close: () => Promise<void>
}

const toText = (data: unknown) => data === undefined ? '' : JSON.stringify(data)
const read = (text: string) => text ? JSON.parse(text) : undefined

/** Connects to a badge, and returns the channel for its commands. Several commands may be under way: the sequence number shows which answer belongs to which command. */
export async function openChannel(deviceId: string, onEvent: (event: unknown) => void, onLost: () => void): Promise<Channel> {
  const waiting = new Map<number, (answer: Message | Error) => void>()
  let lastSequence = 0

  const receivePacket = createReader((message) => {
    if (message.sequence)
      waiting.get(message.sequence)?.(message)
    else
      onEvent(read(message.text))
  })
  const rejectPending = () => waiting.forEach(settle => settle(new Error('the badge has gone')))
  const link = await (await openRadio()).connect(deviceId, receivePacket, () => {
    rejectPending()
    onLost()
  })

  async function write(message: Message): Promise<void> {
    for (const packet of toPackets(message, link.packetSize))
      await link.write(packet)
  }

  async function sendCommand(command: Command, body?: unknown): Promise<Answer> {
    const sequence = lastSequence = lastSequence % 255 + 1
    let timer: ReturnType<typeof setTimeout> | undefined
    const answer = await new Promise<Message | Error>((resolve) => {
      waiting.set(sequence, resolve)
      timer = setTimeout(() => resolve(new Error('no answer in time')), timeLimit(command))
      write({ command: command.CMD, sequence, outcome: 0, text: toText(body) }).catch(resolve)
    })
    clearTimeout(timer)
    waiting.delete(sequence)
    if (answer instanceof Error)
      throw answer
    return { outcome: answer.outcome, data: read(answer.text) }
  }

  /** Ends the open commands first, so that the code that waits for them sends nothing to the next badge. */
  function close(): Promise<void> {
    rejectPending()
    return link.close()
  }

  return { sendCommand, close }
}
