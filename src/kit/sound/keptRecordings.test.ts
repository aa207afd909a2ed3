import { expect, it, vi } from 'vitest'
import { keepRecording, keptRecording } from './keptRecordings'

it('holds what the storage refuses for as long as the app runs', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.stubGlobal('indexedDB', undefined)
  await keepRecording('talk.webm', new Blob(['a talk']))
  const kept = await keptRecording('talk.webm')
  expect([kept?.name, await (await kept!.slice(0, kept!.size)).text()]).toEqual(['talk.webm', 'a talk'])
})
