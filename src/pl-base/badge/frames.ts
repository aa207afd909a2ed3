/**
 * The messages between app and badge. A message is a text, split into packets that fit the connection:
 *
 *   byte 0      command
 *        1      sequence number: an answer has the number of its command; 0 when the badge reports something by itself
 *        2      outcome: 0 is success, any other number the reason of a failure; always 0 in a command
 *        3, 4   index of the packet in the message, from 0
 *        5, 6   number of packets in the message
 *        7, 8   length of the piece of text that follows, in UTF-8
 *        last   checksum: it makes the sum of all bytes end in 0xFF
 *
 * The simulated badges use these functions, too: they read commands and write answers.
 */
export interface Message { command: number, sequence: number, outcome: number, text: string }

const HEADER = 9

const sum = (bytes: Uint8Array) => bytes.reduce((total, byte) => total + byte & 0xFF, 0)

export function toPackets({ command, sequence, outcome, text }: Message, packetSize: number): Uint8Array[] {
  const bytes = new TextEncoder().encode(text)
  const room = packetSize - HEADER - 1
  const count = Math.ceil(bytes.length / room) || 1
  return Array.from({ length: count }, (_, index) => {
    const piece = bytes.subarray(index * room, (index + 1) * room)
    const packet = new Uint8Array(HEADER + piece.length + 1)
    const view = new DataView(packet.buffer)
    packet.set([command, sequence, outcome])
    view.setUint16(3, index)
    view.setUint16(5, count)
    view.setUint16(7, piece.length)
    packet.set(piece, HEADER)
    packet[packet.length - 1] = 0xFF - sum(packet)
    return packet
  })
}

/**
 * Puts messages together from packets, also if the packets of several messages arrive mixed. If a packet is damaged
 * or missing, its message is lost, and the command fails at its time limit.
 */
export function createReader(onMessage: (message: Message) => void): (packet: Uint8Array) => void {
  const partialMessages = new Map<number, number[][]>()
  return (packet) => {
    const view = new DataView(packet.buffer, packet.byteOffset, packet.byteLength)
    if (packet.length <= HEADER || sum(packet) !== 0xFF || view.getUint16(7) !== packet.length - HEADER - 1)
      return
    const [command, sequence, outcome] = packet as unknown as [number, number, number]
    const index = view.getUint16(3)
    const pieces = index ? partialMessages.get(sequence) ?? [] : []
    if (pieces.length !== index)
      return
    pieces.push([...packet.subarray(HEADER, -1)])
    partialMessages.set(sequence, pieces)
    if (pieces.length === view.getUint16(5)) {
      partialMessages.delete(sequence)
      onMessage({ command, sequence, outcome, text: new TextDecoder().decode(Uint8Array.from(pieces.flat())) })
    }
  }
}
