import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'

export function openSocket(_request: IncomingMessage, _socket: Duplex, _head: Buffer): void {}
