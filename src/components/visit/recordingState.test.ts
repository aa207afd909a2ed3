import type { VisitCard } from '@/api/visitList'
import { expect, it } from 'vitest'
import { recordingState } from './recordingState'

it.each<[visit: object, text: string, asksWhy: boolean]>([
  [{ audioCount: 3, analyzeStatus: 2 }, '0%', false],
  [{ audioCount: 1, analyzeStatus: 2, compRate: 92 }, '92%', false],
  [{ audioCount: 1, analyzeStatus: -11 }, '转写失败', false],
  [{ audioCount: 0, analyzeStatus: 2, waitSyncState: 2 }, '等待同步', true],
  [{ audioCount: 1, analyzeStatus: 7, waitSyncState: 3 }, '同步中', true],
  [{ audioCount: 0 }, '无录音', false],
  [{ audioCount: '1', analyzeStatus: '2', compRate: 92 }, '92%', false],
  [{ audioCount: '0', analyzeStatus: '0' }, '无录音', false],
])('%j is shown as "%s"', (visit, text, asksWhy) => {
  const state = recordingState(visit as VisitCard['visit'], 'compRate')
  expect([state.text, Boolean(state.waits)]).toEqual([text, asksWhy])
})
