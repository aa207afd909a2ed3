import { expect, it } from 'vitest'
import { createLatestWriter } from './createLatestWriter'

it('saves one version at a time, skips outdated versions, and retries a refused one', async () => {
  const written: string[] = []
  const answers: ((taken: boolean) => void)[] = []
  const { save, retry, isPending } = createLatestWriter((text: string) => {
    written.push(text)
    return new Promise<boolean>(resolve => answers.push(resolve))
  })
  const saved = save('a')
  save('ab')
  save('abc')
  expect(written).toEqual(['a'])
  answers[0]!(true)
  await expect.poll(() => written).toEqual(['a', 'abc'])
  answers[1]!(false)
  await saved
  expect(isPending()).toBe(true)
  const again = retry()
  expect(written).toEqual(['a', 'abc', 'abc'])
  save('abcd')
  answers[2]!(false)
  await expect.poll(() => written.slice(3)).toEqual(['abcd'])
  answers[3]!(true)
  await again
  expect(isPending()).toBe(false)
})

it('retries an unsaved version after the app has restarted', async () => {
  let stored: string | undefined
  const kept = { read: () => stored, keep: (text: string) => void (stored = text), drop: () => void (stored = undefined) }
  await createLatestWriter(async () => false, kept).save('abc')
  const written: string[] = []
  await createLatestWriter(async (text: string) => Boolean(written.push(text)), kept).retry()
  expect([written, stored]).toEqual([['abc'], undefined])
})
