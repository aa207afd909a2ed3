import { phoneRecordings } from '@/work/keptSounds/phoneRecordings'
import { stageSounds } from '@/work/keptSounds/stageSounds'
import { toast } from './kit/feedback'
import { reachesServer } from './kit/network'
import { afterJump, pageStack } from './kit/pages'
import { within } from './kit/patience'
import { whenQuiet } from './pl-base/http/quiet'

const missed = new Set<string>()

/**
 * Whether only a reload helps: a new deployment has removed the files that this app still asks for.
 * Or a file is missing for the second time: only Chromium asks the server for it again.
 */
async function needsStart(address = ''): Promise<boolean> {
  const entry = document.querySelector('script[type=module][src]')?.getAttribute('src')
  const answer = await within(5000, fetch(location.pathname, { cache: 'no-store' })).catch(() => undefined)
  const isSecond = address && missed.has(address) && !navigator.userAgent.includes('Chrome')
  missed.add(address)
  const site = answer?.ok ? await answer.text() : ''
  // The answer may also be the sign-in page of a Wi-Fi network, which has no such script.
  return Boolean(entry && site.includes('type="module"') && (isSecond || !site.includes(entry)))
}

const isRecording = () => [...phoneRecordings.all(), ...stageSounds.all()].some(({ file }) => !file)

/** The user has been told to return home, where the app starts anew. */
let isDue = false
afterJump(async () => {
  if (!isDue || pageStack().length > 1)
    return
  // What the closed pages have sent at their end must arrive before the reload.
  await whenQuiet()
  if (await reachesServer() && pageStack().length === 1 && !isRecording())
    location.reload()
})

function sendHome(): void {
  isDue = true
  toast(isRecording() ? '应用需重新加载，请结束录音后重试' : '应用需重新加载，请返回首页后重试')
}

// Code that is loaded at its first use could not be fetched. The user is told only once, because some of it loads in the background.
window.addEventListener('vite:preloadError', async () => {
  if (!isDue && pageStack().length > 1 && await needsStart())
    sendHome()
})

/** A page's code could not be fetched. The new deployment is loaded at once, unless something could be lost by that. */
export async function onMissingCode(address: string, closesAll: boolean): Promise<void> {
  const open = pageStack().length
  if (!open || !await needsStart(address))
    return toast('网络开小差～')
  if ((open > 1 && !closesAll) || isRecording())
    return sendHome()
  history.replaceState(history.state, '', `#${address}`)
  location.reload()
}
