import type { Message } from './frames'
import { expect, it } from 'vitest'
import { createReader, toPackets } from './frames'

const message = (sequence: number, text: string): Message => ({ command: 0x89, sequence, outcome: 0, text })
const long = message(1, '录音文件'.repeat(300))
const short = message(2, '')

function read(packets: Uint8Array[]): Message[] {
  const heard: Message[] = []
  packets.forEach(createReader(message => heard.push(message)))
  return heard
}

it.each([20, 182, 509])('puts messages together from packets of %i bytes that arrive mixed', (size) => {
  const [first, ...rest] = toPackets(long, size)
  expect([first!, ...rest].every(packet => packet.length <= size)).toBe(true)
  expect(read([first!, ...toPackets(short, size), ...rest])).toEqual([short, long])
})

it.each<[string, (packets: Uint8Array[]) => Uint8Array[]]>([
  ['a changed byte', packets => packets.with(3, packets[3]!.with(12, packets[3]![12]! ^ 8))],
  ['a lost packet', packets => packets.toSpliced(3, 1)],
  ['a packet cut short', packets => packets.with(3, packets[3]!.subarray(0, 15))],
  ['a lost end', packets => packets.slice(0, -1)],
])('ignores a message with %s, and reads the next one with the same number', (_, damage) => {
  const next = message(1, 'next')
  expect(read([...damage(toPackets(long, 20)), ...toPackets(next, 20)])).toEqual([next])
})
