import { phoneRecordings } from '@/work/keptSounds/phoneRecordings'
import { stageSounds } from '@/work/keptSounds/stageSounds'
import { toast } from './kit/feedback'
import { reachesServer } from './kit/network'
import { afterJump, pageStack } from './kit/pages'
import { within } from './kit/patience'
import { whenQuiet } from './pl-base/http/quiet'

const missed = new Set<string>()

/** Whether only a new start helps: the site has been deployed anew, and the files that are still known here are gone. Or one was missed before, for which only Chromium asks again. */
async function needsStart(address = ''): Promise<boolean> {
  const entry = document.querySelector('script[type=module][src]')?.getAttribute('src')
  const answer = await within(5000, fetch(location.pathname, { cache: 'no-store' })).catch(() => undefined)
  const isSecond = address && missed.has(address) && !navigator.userAgent.includes('Chrome')
  missed.add(address)
  const site = answer?.ok ? await answer.text() : ''
  // A network that wants a sign-in first answers with its own page.
  return Boolean(entry && site.includes('type="module"') && (isSecond || !site.includes(entry)))
}

const isRecording = () => [...phoneRecordings.all(), ...stageSounds.all()].some(({ file }) => !file)

/** The user has been told to return home, where the app starts anew. */
let isDue = false
afterJump(async () => {
  if (!isDue || pageStack().length > 1)
    return
  // The last words of the pages that have closed arrive first.
  await whenQuiet()
  if (await reachesServer() && pageStack().length === 1 && !isRecording())
    location.reload()
})

function sendHome(): void {
  isDue = true
  toast(isRecording() ? '应用需重新加载，请结束录音后重试' : '应用需重新加载，请返回首页后重试')
}

// A part that comes with its first use. Said once: for some of them nobody waits.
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
