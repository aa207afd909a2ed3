import { getCommonCache, setCommonCache } from '@/api/portraitCache'
import { answer, answerAnyone, newId } from '../http'
import { cacheOf, kept } from '../world/choices'

answer(setCommonCache, ({ cacheStr }, me) => {
  const key = newId()
  kept.set(key, { me, cacheStr })
  return { key }
})
answerAnyone(getCommonCache, ({ key }) => ({ cacheStr: cacheOf(key).cacheStr }))
