import type { Entrance } from '@/api/pageConfig'
import { succeeded } from '@/api/endpoint'
import { clickConfigApi } from '@/api/pageConfig'
import { withLoading } from '@/kit/feedback'
import { navigate, whileHere } from '@/kit/pages'
import { readJson } from '@/utils/readJson'
import { openAssistant } from '@/work/assistant/topic'

const ASSISTANT = '/plapp-resources/ai/robot'

export async function openEntrance({ id, type, path, params, name, bizId }: Entrance): Promise<void> {
  if (!succeeded(await whileHere(withLoading(clickConfigApi({ appTopUpId: id }), { mask: true }))))
    return
  const { groupId = bizId, module } = readJson<{ groupId: string, module: string }>(params)
  if (type === 'PAGE' && path.startsWith(ASSISTANT))
    return openAssistant({ module })
  await navigate(path, type === 'GROUP' ? { groupId, name } : {})
}
