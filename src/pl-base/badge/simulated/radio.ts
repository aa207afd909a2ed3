import type { Answer } from '../channel'
import type { Message } from '../frames'
import type { Link, Radio } from '../radio'
import { demoBadges } from '@/utils/demoBadges'
import { cmdConfig, outcomes } from '../commands'
import { createReader, toPackets } from '../frames'
import { BLUETOOTH_REFUSED } from '../radio'
import { createBadge } from './badge'
import { fails } from './faults'

/** The smallest packet size that phones and badges agree on. */
const PACKET_SIZE = 20
const REFUSED = 2
/** After these commands, a badge also reports its state by itself. */
const RECORDING = [cmdConfig.START_RECORD.CMD, cmdConfig.STOP_RECORD.CMD]

const SIGHTING_MS = 300
const ANSWER_MS = 80
const SLOW_ANSWER_MS = 20000
const LINK_TIMEOUT_MS = 3000
const RESTART_MS = 8000

/** Puts a simulated badge in reach of the phone. It receives and sends the same packets as a real one. */
function simulateBadge(facts: typeof demoBadges[number]) {
  const badge = createBadge(facts)
  let running = true
  /** The phone's end of the link. */
  let phone: { onPacket: (packet: Uint8Array) => void, onLost: () => void } | undefined

  const inReach = () => running && !fails('outOfRange')

  function disconnect(): void {
    phone?.onLost()
    phone = undefined
  }

  function restart(): void {
    running = false
    disconnect()
    setTimeout(() => {
      badge.powerOn()
      running = true
    }, RESTART_MS)
  }

  function sendAnswer({ outcome, data }: Answer, command: number, sequence = 0): void {
    const packets = toPackets({ command, sequence, outcome, text: data === undefined ? '' : JSON.stringify(data) }, PACKET_SIZE)
    if (fails('brokenFrame'))
      packets.at(-1)![0]! ^= 1
    packets.slice(0, fails('restart') ? packets.length / 2 : undefined).forEach(packet => phone?.onPacket(packet))
  }

  function handleCommand({ command, sequence, text }: Message): void {
    const answer = fails('refused') ? { outcome: REFUSED, data: undefined } : badge.answer(command, text ? JSON.parse(text) : undefined)
    sendAnswer(answer, command, sequence)
    if (RECORDING.includes(command) && answer.outcome === outcomes.done)
      sendAnswer(badge.answer(cmdConfig.DEVICE_INFO.CMD), cmdConfig.DEVICE_INFO.CMD)
    if (fails('restart') || (command === cmdConfig.RESTART.CMD && answer.outcome === outcomes.done))
      restart()
  }

  return {
    name: facts.deviceNo,
    deviceId: `simulated-${facts.deviceNo}`,
    inReach,
    connect(onPacket: (packet: Uint8Array) => void, onLost: () => void): Link {
      if (!inReach())
        throw new Error('out of reach')
      const thisPhone = phone = { onPacket, onLost }
      const receive = createReader(message => setTimeout(handleCommand, fails('slow') ? SLOW_ANSWER_MS : ANSWER_MS, message))
      return {
        packetSize: PACKET_SIZE,
        write: async packet => inReach() ? receive(packet) : void setTimeout(() => phone === thisPhone && disconnect(), LINK_TIMEOUT_MS),
        close: async () => void (phone = undefined),
      }
    },
  }
}

const simulatedBadges = demoBadges.filter(({ provider }) => provider === 'ftr' || provider === 'minglue').map(simulateBadge)

let searchTimer: ReturnType<typeof setInterval>

export const simulatedRadio: Radio = {
  async isOn() {
    if (fails('bluetoothRefused'))
      throw new Error(BLUETOOTH_REFUSED)
    return !fails('bluetoothOff')
  },
  async search(found) {
    if (fails('bluetoothOff'))
      throw new Error('Bluetooth is off')
    const unseen = new Set(simulatedBadges)
    clearInterval(searchTimer)
    searchTimer = setInterval(() => {
      const badge = [...unseen].find(({ inReach }) => inReach())
      if (badge && unseen.delete(badge))
        found({ name: badge.name, deviceId: badge.deviceId })
    }, SIGHTING_MS)
  },
  stopSearch: async () => clearInterval(searchTimer),
  connect: async (deviceId, onPacket, onLost) => simulatedBadges.find(badge => badge.deviceId === deviceId)!.connect(onPacket, onLost),
}
