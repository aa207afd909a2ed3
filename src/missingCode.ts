import { phoneRecordings } from '@/work/keptSounds/phoneRecordings'
import { stageSounds } from '@/work/keptSounds/stageSounds'
import { toast } from './kit/feedback'
import { pageStack } from './kit/pages'
import { within } from './kit/patience'

/** Whether the site has been deployed anew since it was loaded here: then the files that it still knows are gone. */
async function isOutdated(): Promise<boolean> {
  const entry = document.querySelector('script[type=module][src]')?.getAttribute('src')
  const answer = await within(5000, fetch(location.pathname, { cache: 'no-store' })).catch(() => undefined)
  return Boolean(answer?.ok && entry && !(await answer.text()).includes(entry))
}

const isRecording = () => [...phoneRecordings.all(), ...stageSounds.all()].some(({ file }) => !file)

/** A page's code could not be fetched. The new deployment is loaded at once, unless something could be lost by that. */
export async function onMissingCode(address: string): Promise<void> {
  const open = pageStack().length
  if (!open || !await isOutdated())
    return toast('网络开小差～')
  if (open > 1 || isRecording())
    return toast(isRecording() ? '应用已更新，请结束录音后重试' : '应用已更新，请返回首页后重试')
  history.replaceState(history.state, '', `#${address}`)
  location.reload()
}
