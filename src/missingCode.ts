import { phoneRecordings } from '@/work/keptSounds/phoneRecordings'
import { stageSounds } from '@/work/keptSounds/stageSounds'
import { toast } from './kit/feedback'
import { canReachServer } from './kit/network'
import { afterJump, pageStack } from './kit/pages'
import { withTimeout } from './kit/timeout'
import { waitForRequests } from './pl-base/http/quiet'

const missedAddresses = new Set<string>()

/**
 * Whether only a reload helps. Either a new deployment has removed files that the running app still needs,
 * or a file is missing for the second time: only Chromium asks the server for such a file again.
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

/** True once a message has told the user that the app must reload. */
let isReloadDue = false
afterJump(async () => {
  if (!isReloadDue || pageStack().length > 1)
    return
  // The last requests of the closed pages must be answered before the reload.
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

/** Called when the code of a page could not be fetched. If a reload helps, the app reloads at once, unless something could be lost. */
export async function onMissingCode(address: string, closesAll: boolean): Promise<void> {
  const open = pageStack().length
  if (!open || !await needsReload(address))
    return toast('网络开小差～')
  if ((open > 1 && !closesAll) || isRecording())
    return askForReload()
  history.replaceState(history.state, '', `#${address}`)
  location.reload()
}
