import { phoneRecordings } from '@/work/keptSounds/phoneRecordings'
import { stageSounds } from '@/work/keptSounds/stageSounds'
import { toast } from './kit/feedback'
import { canReachServer } from './kit/network'
import { afterJump, pageStack } from './kit/pages'
import { withTimeout } from './kit/timeout'
import { waitForRequests } from './pl-base/http/quiet'

const missedAddresses = new Set<string>()

/**
 * Whether only a reload helps: a new deployment has removed the files that this app still asks for.
 * Or a file is missing for the second time: only Chromium asks the server for it again.
 */
async function needsReload(address = ''): Promise<boolean> {
  const entry = document.querySelector('script[type=module][src]')?.getAttribute('src')
  const answer = await withTimeout(5000, fetch(location.pathname, { cache: 'no-store' })).catch(() => undefined)
  const isSecond = address && missedAddresses.has(address) && !navigator.userAgent.includes('Chrome')
  missedAddresses.add(address)
  const html = answer?.ok ? await answer.text() : ''
  // The answer may also be the sign-in page of a Wi-Fi network, which has no such script.
  return Boolean(entry && html.includes('type="module"') && (isSecond || !html.includes(entry)))
}

const isRecording = () => [...phoneRecordings.all(), ...stageSounds.all()].some(({ file }) => !file)

/** The user has been told to return home, where the app starts anew. */
let isReloadDue = false
afterJump(async () => {
  if (!isReloadDue || pageStack().length > 1)
    return
  // What the closed pages have sent at their end must arrive before the reload.
  await waitForRequests()
  if (await canReachServer() && pageStack().length === 1 && !isRecording())
    location.reload()
})

function askForReload(): void {
  isReloadDue = true
  toast(isRecording() ? '应用需重新加载，请结束录音后重试' : '应用需重新加载，请返回首页后重试')
}

// Code that is loaded at its first use could not be fetched. The user is told only once, because some of it loads in the background.
window.addEventListener('vite:preloadError', async () => {
  if (!isReloadDue && pageStack().length > 1 && await needsReload())
    askForReload()
})

/** A page's code could not be fetched. The new deployment is loaded at once, unless something could be lost by that. */
export async function onMissingCode(address: string, closesAll: boolean): Promise<void> {
  const open = pageStack().length
  if (!open || !await needsReload(address))
    return toast('网络开小差～')
  if ((open > 1 && !closesAll) || isRecording())
    return askForReload()
  history.replaceState(history.state, '', `#${address}`)
  location.reload()
}
