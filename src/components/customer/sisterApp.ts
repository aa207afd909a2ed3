import { system } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { corvaneAppSchemaJump } from '@/pl-base/utils/appSchema'

export function openSisterApp(schema = 'pellow://') {
  if (system.platform === 'web')
    toast('请在手机App中操作')
  return corvaneAppSchemaJump({ schema })
}
