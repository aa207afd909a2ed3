import type { MediaFile } from '../core/files'
import { Buffer } from 'node:buffer'

/**
 * Ids of elements in a WebM file, the format in which most browsers record.
 * It consists of clusters of blocks; the time of a block counts from the start of its cluster.
 */
const [SEGMENT, INFO, DURATION, CLUSTER, TIME, BLOCK] = [0x18538067, 0x1549A966, 0x4489, 0x1F43B675, 0xE7, 0xA3]
/** The start of a cluster of unknown size. It ends where the next cluster begins. */
const OPEN_CLUSTER = Buffer.from('1f43b67501ffffffffffffff', 'hex')
/** The assumed length of the last block. The file doesn't contain it. */
const BLOCK_MS = 60
/** Far more than a recording of three hours has. */
const MAX_ELEMENTS = 1e6

/** Each element, with the positions of the element, of its data and of the next element. */
function* elementsOf(body: Buffer): Generator<{ id: number, at: number, data: number, next: number }> {
  const lengthAt = (at: number) => Math.clz32(body[at]!) - 23
  for (let at = 0, count = 0; at < body.length; count++) {
    if (count > MAX_ELEMENTS)
      throw new RangeError('no recording')
    const sizeAt = at + lengthAt(at)
    const data = sizeAt + lengthAt(sizeAt)
    const id = body.readUIntBE(at, sizeAt - at)
    let next = data
    if (![SEGMENT, INFO, CLUSTER].includes(id)) {
      let size = body[sizeAt]! & 0xFF >> data - sizeAt
      for (let digit = sizeAt + 1; digit < data; digit++)
        size = size * 256 + body[digit]!
      next += size
    }
    yield { id, at, data, next }
    at = next
  }
}

/** An element of this size that players skip. */
function blank(size: number): Buffer {
  const element = Buffer.alloc(size)
  element.writeUInt16BE(0xEC80 + size - 2)
  return element
}

function timed(ms: number): Buffer {
  const element = Buffer.alloc(10)
  element.writeUInt16BE(TIME << 8 | 0x88)
  element.writeBigUInt64BE(BigInt(ms), 2)
  return element
}

function join(bodies: Buffer[]): Buffer {
  const parts: Buffer[] = []
  let end = 0
  for (const body of bodies) {
    const [start, isFirst] = [end, !parts.length]
    let cluster = 0
    for (const { id, at, data, next } of elementsOf(body)) {
      if (id === CLUSTER) {
        parts.push(OPEN_CLUSTER)
      }
      else if (id === TIME) {
        cluster = start + body.readUIntBE(data, next - data)
        parts.push(timed(cluster))
      }
      else if (id === BLOCK || isFirst) {
        // The duration is that of the first recording. Without it, players look for the end of the file.
        parts.push(id === DURATION ? blank(next - at) : body.subarray(at, next))
      }
      if (id === BLOCK)
        end = cluster + body.readInt16BE(data + 1) + BLOCK_MS
    }
  }
  return Buffer.concat(parts)
}

/** Joins recordings into one file. If that fails, or if one of them isn't WebM, only the first is kept. */
export function joinSound([first, ...others]: MediaFile[]): MediaFile {
  if (!others.length || ![first!, ...others].every(({ type }) => type === 'audio/webm'))
    return first!
  try {
    return { type: first!.type, body: join([first!, ...others].map(({ body }) => body)) }
  }
  catch {
    return first!
  }
}
