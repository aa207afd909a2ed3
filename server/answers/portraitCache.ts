import { getCommonCache, setCommonCache } from '@/api/portraitCache'
import { answer, answerAnyone, newId, refuse } from '../http'

const kept = new Map<string, string>()

answer(setCommonCache, ({ cacheStr }) => {
  const key = newId()
  kept.set(key, cacheStr)
  return { key }
})
answerAnyone(getCommonCache, ({ key }) => ({ cacheStr: kept.get(key) ?? refuse('内容已失效') }))
