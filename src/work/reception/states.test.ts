import type { Reception, ReceptionEvent } from './states'
import { expect, it } from 'vitest'
import { toTime } from '@/utils/date'
import { findCorrection, idle, nextReception } from './states'

const now = toTime('2026-05-16 10:30')
const ten = toTime('2026-05-16 10:00')
const runs: Reception = { ...idle, phase: 'receiving', mayEnd: true, id: '7', since: ten }
const told = (serviceStatus: 1 | 2 | 3 | 4 | 5 | 6): ReceptionEvent => ({ type: 'told', visit: { id: '7', serviceStatus, startVisitTime: '2026-05-16 10:00:00' } })

it.each<[what: string, from: Reception, ReceptionEvent, to: Reception]>([
  ['ends if the server reports none', runs, { type: 'told' }, idle],
  ['runs if the server reports it as running', idle, told(1), runs],
  ['ends if the server reports it as ended', runs, told(2), idle],
  ['cannot be ended while it is starting', idle, told(3), { ...idle, phase: 'receiving', id: '7' }],
  ['is busy while it is ending', runs, told(4), { ...runs, mayEnd: false, busy: true }],
  ['shows that its start has failed', idle, told(5), { ...idle, phase: 'startFailed', id: '7' }],
  ['shows that its end has failed', runs, told(6), { ...runs, phase: 'endFailed' }],
  ['runs from now if the server sends no start time', idle, { type: 'told', visit: { id: '7', serviceStatus: 1 } }, { ...runs, since: now }],
  ['waits for the badge after a tap if it is controlled over Bluetooth', idle, { type: 'commanded' }, { ...idle, busy: true }],
  ['runs at once after a start over Wi-Fi, but cannot be ended yet', idle, { type: 'commanded', runs: true }, { ...idle, phase: 'receiving' }],
  ['runs when its start is accepted', { ...idle, busy: true }, { type: 'agreed', command: 'start' }, { ...runs, id: '', since: now }],
  ['does not run if its start is refused', { ...idle, phase: 'receiving' }, { type: 'refused', command: 'start' }, idle],
  ['ends when its end is accepted', { ...runs, busy: true }, { type: 'agreed', command: 'end' }, idle],
  ['runs on if its end is refused', { ...runs, busy: true }, { type: 'refused', command: 'end' }, runs],
  ['runs on if its end is refused again', { ...runs, phase: 'endFailed', busy: true }, { type: 'refused', command: 'end' }, runs],
])('a reception %s', (_, from, event, to) => expect(nextReception(from, event, now)).toEqual(to))

it.each([
  ['that records the reception is left alone', runs, true, {}, undefined],
  ['that restarted during the reception records again', runs, false, {}, 'record'],
  ['records if the front desk has started the reception', runs, false, undefined, 'record'],
  ['that the user has stopped makes the app end the reception on the server', runs, false, { ends: '7' }, 'end'],
  ['records again if the user has ended another reception', runs, false, { ends: '6' }, 'record'],
  ['is left alone while the server starts the reception', { ...runs, mayEnd: false }, false, undefined, undefined],
  ['that records without a reception is stopped', idle, true, {}, 'stop'],
  ['that records a reception that could not start is stopped', { ...idle, phase: 'startFailed' }, true, {}, 'stop'],
  ['that was switched on by hand is left alone', idle, true, undefined, undefined],
  ['that does not record is left alone without a reception', idle, false, {}, undefined],
] as const)('a badge %s', (_, reception, records, open, correction) => expect(findCorrection(reception, records, open)).toBe(correction))
