import type { Entrance } from '@/api/pageConfig'
import { succeeded } from '@/api/endpoint'
import { clickConfigApi } from '@/api/pageConfig'
import { withLoading } from '@/kit/feedback'
import { navigate, whileHere } from '@/kit/pages'
import { openAssistant } from '@/work/assistant/topic'

const ASSISTANT = '/plapp-resources/ai/robot'

function readParams(text = '{}'): { groupId?: string, module?: string } {
  try {
    return JSON.parse(text)
  }
  catch {
    return {}
  }
}

export async function openEntrance({ id, type, path, params, name, bizId }: Entrance): Promise<void> {
  if (!succeeded(await whileHere(withLoading(clickConfigApi({ appTopUpId: id }), { mask: true }))))
    return
  const { groupId = bizId, module } = readParams(params)
  if (type === 'PAGE' && path.startsWith(ASSISTANT))
    await openAssistant({ module })
  else
    await navigate(path, type === 'GROUP' ? { groupId, name } : {})
}
