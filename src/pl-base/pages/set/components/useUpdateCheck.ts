import { reactive } from 'vue'
import { succeeded } from '@/api/endpoint'
import { checkAppUpdate } from '../../../utils/updateAppUtils'

/** A row that checks for a newer version and shows the result. `checkAppUpdate` also opens the update prompt. */
export function useUpdateCheck() {
  const row = reactive({ value: '', busy: false, tap })

  async function tap() {
    Object.assign(row, { value: '检查中', busy: true })
    const { code, data } = await checkAppUpdate()
    const isNewer = Number(code) > 0 && data
    row.busy = false
    if (isNewer && !data.is_silently)
      row.value = `需要更新，最新版本${data.version}`
    else
      row.value = isNewer || succeeded({ code }) ? '已是最新版本' : '检查失败，请重试'
  }

  return row
}
