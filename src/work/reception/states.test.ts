import type { Reception, ReceptionEvent } from './states'
import { expect, it } from 'vitest'
import { toTime } from '@/utils/date'
import { findCorrection, idle, nextReception } from './states'

const now = toTime('2026-05-16 10:30')
const ten = toTime('2026-05-16 10:00')
const runs: Reception = { ...idle, phase: 'receiving', mayEnd: true, id: '7', since: ten }
const told = (serviceStatus: 1 | 2 | 3 | 4 | 5 | 6): ReceptionEvent => ({ type: 'told', visit: { id: '7', serviceStatus, startVisitTime: '2026-05-16 10:00:00' } })

it.each<[what: string, from: Reception, ReceptionEvent, to: Reception]>([
  ['the server knows of none', runs, { type: 'told' }, idle],
  ['it runs', idle, told(1), runs],
  ['it is over', runs, told(2), idle],
  ['it still starts', idle, told(3), { ...idle, phase: 'receiving', id: '7' }],
  ['it still ends', runs, told(4), { ...runs, mayEnd: false, busy: true }],
  ['it could not start', idle, told(5), { ...idle, phase: 'startFailed', id: '7' }],
  ['it could not end', runs, told(6), { ...runs, phase: 'endFailed' }],
  ['a start without a time runs from now', idle, { type: 'told', visit: { id: '7', serviceStatus: 1 } }, { ...runs, since: now }],
  ['ordered over Bluetooth', idle, { type: 'ordered' }, { ...idle, busy: true }],
  ['ordered over Wi-Fi: runs at once, without an end', idle, { type: 'ordered', runs: true }, { ...idle, phase: 'receiving' }],
  ['start agreed', { ...idle, busy: true }, { type: 'agreed', order: 'start' }, { ...runs, id: '', since: now }],
  ['start refused', { ...idle, phase: 'receiving' }, { type: 'refused', order: 'start' }, idle],
  ['end agreed', { ...runs, busy: true }, { type: 'agreed', order: 'end' }, idle],
  ['end refused: it runs on', { ...runs, busy: true }, { type: 'refused', order: 'end' }, runs],
  ['end refused once more', { ...runs, phase: 'endFailed', busy: true }, { type: 'refused', order: 'end' }, runs],
])('%s', (_, from, event, to) => expect(nextReception(from, event, now)).toEqual(to))

it.each([
  ['records the reception', runs, true, {}, undefined],
  ['restarted in the middle', runs, false, {}, 'record'],
  ['was never told: the front desk has started it', runs, false, undefined, 'record'],
  ['has ended, and the server does not know', runs, false, { ends: '7' }, 'end'],
  ['has ended another one', runs, false, { ends: '6' }, 'record'],
  ['still starts: the server sees to it', { ...runs, mayEnd: false }, false, undefined, undefined],
  ['records for nobody', idle, true, {}, 'stop'],
  ['records what could not start', { ...idle, phase: 'startFailed' }, true, {}, 'stop'],
  ['was switched on by hand', idle, true, undefined, undefined],
  ['rests', idle, false, {}, undefined],
] as const)('a badge that %s', (_, reception, records, open, correction) => expect(findCorrection(reception, records, open)).toBe(correction))
