import type { MediaFile } from './files'
import { Buffer } from 'node:buffer'

/** Recordings of browsers: clusters of blocks, each timed from the start of its cluster. */
const [SEGMENT, CLUSTER, TIME, BLOCK] = [0x18538067, 0x1F43B675, 0xE7, 0xA3]
/** A cluster that ends where the next one begins. */
const OPEN_CLUSTER = Buffer.from('1f43b67501ffffffffffffff', 'hex')
/** What the last block sounds. */
const BLOCK_MS = 60

function* elementsOf(body: Buffer): Generator<{ id: number, data: Buffer, whole: Buffer }> {
  const lengthAt = (at: number) => Math.clz32(body[at]!) - 23
  for (let at = 0; at < body.length;) {
    const idLength = lengthAt(at)
    const sizeLength = lengthAt(at + idLength)
    const id = body.readUIntBE(at, idLength)
    const begin = at + idLength + sizeLength
    const isOpened = id === SEGMENT || id === CLUSTER
    const size = isOpened ? 0 : Number(BigInt(`0x${body.subarray(at + idLength, begin).toString('hex')}`) & ((1n << BigInt(7 * sizeLength)) - 1n))
    yield { id, data: body.subarray(begin, begin + size), whole: body.subarray(at, begin + size) }
    at = begin + size
  }
}

function timed(ms: number): Buffer {
  const element = Buffer.alloc(10)
  element.writeUInt16BE(TIME << 8 | 0x88)
  element.writeBigUInt64BE(BigInt(ms), 2)
  return element
}

/** One recording after the other, in one file. Other kinds than those of browsers cannot be joined: the first stays alone. */
export function joinSound([first, ...others]: MediaFile[]): MediaFile {
  if (!others.length || ![first!, ...others].every(({ type }) => type === 'audio/webm'))
    return first!
  let end = 0
  const parts = [first!, ...others].flatMap(({ body }, nth) => {
    const start = end
    let cluster = 0
    return Array.from(elementsOf(body), ({ id, data, whole }) => {
      if (id === TIME)
        cluster = start + data.readUIntBE(0, data.length)
      if (id === BLOCK)
        end = cluster + data.readInt16BE(1) + BLOCK_MS
      const isSound = id === CLUSTER || id === TIME || id === BLOCK
      return id === CLUSTER ? OPEN_CLUSTER : id === TIME ? timed(cluster) : nth && !isSound ? Buffer.alloc(0) : whole
    })
  })
  return { type: first!.type, body: Buffer.concat(parts) }
}
