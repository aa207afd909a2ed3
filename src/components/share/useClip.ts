import type { Clip } from '@/api/voiceShare'
import { onScopeDispose, ref } from 'vue'
import { onUnload } from '@/kit/pages'

const POLL_MS = 1000

/** Asks the server every second until it has cut out the shared part of the recording. Until then, `url` is empty. */
export function useClip(fetchClip: () => Promise<Clip>) {
  const url = ref('')
  let timer: ReturnType<typeof setTimeout>
  let ended = false

  async function poll() {
    const clip = await fetchClip().catch(() => undefined)
    if (clip?.status === 2 && clip.fileId)
      url.value = clip.fileId.url
    else if (!ended)
      timer = setTimeout(poll, POLL_MS)
  }

  function end() {
    ended = true
    clearTimeout(timer)
  }
  onUnload(end)
  onScopeDispose(end)

  return { url, start: poll }
}
