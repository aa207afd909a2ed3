import { expect, it, vi } from 'vitest'
import { readSavedRecording, saveRecording } from './keptRecordings'

it.each([['refuses it', undefined], ['never opens', { open: () => ({}) }]])('keeps a recording in memory if the storage %s', async (_, indexedDB) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.stubGlobal('indexedDB', indexedDB)
  vi.stubGlobal('navigator', {})
  vi.useFakeTimers()
  const keeping = saveRecording('talk.webm', new Blob(['a talk']))
  await vi.runAllTimersAsync()
  await keeping
  vi.useRealTimers()
  const kept = await readSavedRecording('talk.webm')
  expect([kept?.name, await (await kept!.slice(0, kept!.size)).text()]).toEqual(['talk.webm', 'a talk'])
})

it('saves a recording on the phone without reading it back', async () => {
  vi.resetModules()
  vi.doMock('../native', () => ({ isNative: true }))
  vi.doMock('./phoneStore', () => ({ phoneStore: { put: async () => {}, read: () => new Promise(() => {}) } }))
  const { saveRecording } = await import('./keptRecordings')
  expect(await saveRecording('talk.m4a', 'file:///cache/talk.m4a')).toEqual({ name: 'talk.m4a' })
})
