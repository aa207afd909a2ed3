import { getCommonCache, setCommonCache } from '@/api/portraitCache'
import { answer, answerAnyone, newId } from '../../core/http'
import { cacheOf, kept } from '../choices'

answer(setCommonCache, ({ cacheStr }, me) => {
  const key = newId()
  kept.set(key, { me, cacheStr })
  return { key }
})
answerAnyone(getCommonCache, ({ key }) => ({ cacheStr: cacheOf(key).cacheStr }))
