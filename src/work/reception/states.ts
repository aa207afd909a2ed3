import type { RunningVisit } from '@/api/visitManager'
import { toTime } from '@/utils/date'

export type Command = 'start' | 'end'

/** The user's reception, as every page shows it. */
export interface Reception {
  /** After `endFailed` the reception still runs. */
  phase: 'idle' | 'receiving' | 'startFailed' | 'endFailed'
  mayEnd: boolean
  /** A command is being carried out, by this phone or by the server. */
  busy: boolean
  /** The server's id of the reception. */
  id: string
  /** When the reception began, in ms; 0 while this is unknown. */
  since: number
}

export const idle: Reception = { phase: 'idle', mayEnd: false, busy: false, id: '', since: 0 }

export type ReceptionEvent
  /** The server has answered. Without `visit` no reception runs. */
  = | { type: 'told', visit?: RunningVisit | null }
  /** `runs`: over Wi-Fi the badge starts at once. So pages show a running reception at once, but let the user end it only after the server has agreed. */
    | { type: 'commanded', runs?: boolean }
    | { type: 'agreed' | 'refused', command: Command }

/** What the server's status of a reception means. 3: it is still starting, 4: it is still ending. */
const receptionByStatus: Record<RunningVisit['serviceStatus'], Partial<Reception>> = {
  1: { phase: 'receiving', mayEnd: true },
  2: idle,
  3: { phase: 'receiving' },
  4: { phase: 'receiving', busy: true },
  5: { phase: 'startFailed' },
  6: { phase: 'endFailed', mayEnd: true },
}

function toReception(visit: RunningVisit | null | undefined, now: number): Reception {
  if (!visit || visit.serviceStatus === 2)
    return idle
  const { id, serviceStatus, startVisitTime } = visit
  const hasBegun = [1, 4, 6].includes(serviceStatus)
  return { ...idle, ...receptionByStatus[serviceStatus], id, since: hasBegun ? toTime(startVisitTime || now) : 0 }
}

export function nextReception(reception: Reception, event: ReceptionEvent, now = Date.now()): Reception {
  switch (event.type) {
    case 'told':
      return toReception(event.visit, now)
    case 'commanded':
      return event.runs ? { ...idle, phase: 'receiving' } : { ...reception, busy: true }
    case 'agreed':
      return event.command === 'start' ? { ...idle, phase: 'receiving', mayEnd: true, since: now } : idle
    case 'refused':
      return event.command === 'start' ? idle : { ...reception, phase: 'receiving', mayEnd: true, busy: false }
  }
}

/** Whether a command was without effect. False while the server is still carrying it out. */
export const hasNoEffect = (command: Command, { phase, mayEnd }: Reception) => command === 'start' ? phase === 'idle' : phase === 'receiving' && mayEnd

/** Stored on this phone from the moment when it tells a badge to record, until the badge has stopped. */
export interface OpenCommand {
  /** The id of the reception that the consultant has ended. */
  ends?: string
  /** The server did not say whether the reception still runs, so it may not know that the badge records again. */
  isUnconfirmed?: boolean
}

/**
 * What to do when badge and server disagree: the badge may have restarted, or a command was interrupted.
 * A recording that the user has started with the badge's own switch is left alone.
 */
export function findCorrection({ phase, mayEnd, id }: Reception, isRecording: boolean, open?: OpenCommand): 'record' | 'stop' | 'end' | undefined {
  if (phase === 'receiving' && mayEnd)
    return id && open?.ends === id ? 'end' : isRecording ? undefined : 'record'
  return (phase === 'idle' || phase === 'startFailed') && isRecording && open ? 'stop' : undefined
}
