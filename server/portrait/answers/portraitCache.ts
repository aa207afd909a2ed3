import { getCommonCache, setCommonCache } from '@/api/portraitCache'
import { answer, answerAnyone, newId } from '../../core/http'
import { cachedChoices, cacheOf } from '../choices'

answer(setCommonCache, ({ cacheStr }, me) => {
  const key = newId()
  cachedChoices.set(key, { me, cacheStr })
  return { key }
})
answerAnyone(getCommonCache, ({ key }) => ({ cacheStr: cacheOf(key).cacheStr }))
