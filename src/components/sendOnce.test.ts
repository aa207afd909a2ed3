import { expect, it } from 'vitest'
import { sendOnce } from './sendOnce'

it('sends again what did not arrive, and what is wanted once more', async () => {
  const there: string[] = []
  const lines = ['cut before', 'cut after', 'whole', 'whole']
  const write = Object.assign(async (text: string) => {
    const line = lines.shift()
    if (line !== 'cut before')
      there.push(text)
    return line === 'whole' ? 'written' : Promise.reject(new Error('no answer'))
  }, { path: '/write' })
  const send = () => sendOnce(write, '好的', async () => there.includes('好的') && 'found').catch(() => 'failed')

  expect([await send(), await send(), await send(), await send()]).toEqual(['failed', 'failed', 'found', 'written'])
  expect(there).toEqual(['好的', '好的'])
})
