import { navigate } from '@/kit/pages'
import { set } from '@/kit/storage'

/** The assistant takes what it is to talk about from the storage. */
export function gotoAi() {
  set('AiAgentStore', { module: 'resource' })
  navigate('/plapp-resources/ai/robot?module=resource')
}
