import { getCommonCache, setCommonCache } from '@/api/portraitCache'
import { answer, answerAnyone, newId, refuse } from '../http'
import { Shelf } from '../shelf'

const kept = new Shelf<string, string>(1000)

answer(setCommonCache, ({ cacheStr }) => {
  const key = newId()
  kept.set(key, cacheStr)
  return { key }
})
answerAnyone(getCommonCache, ({ key }) => ({ cacheStr: kept.get(key) ?? refuse('内容已失效') }))
