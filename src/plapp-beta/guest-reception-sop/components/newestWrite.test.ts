import { expect, it } from 'vitest'
import { newestWrite } from './newestWrite'

it('writes one at a time, leaves out what was overtaken, and keeps what was refused for the next try', async () => {
  const written: string[] = []
  const answers: ((taken: boolean) => void)[] = []
  const { save, retry, isPending } = newestWrite((text: string) => {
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
  answers[2]!(true)
  await again
  expect(isPending()).toBe(false)
})
