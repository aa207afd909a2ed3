import type { Stop } from '../events'

const HLS = 'application/vnd.apple.mpegurl'

/** Safari does it well. Androids and Chrome claim to, but leave some streams black or standing still. */
const playsNatively = (element: HTMLVideoElement) => Boolean(element.canPlayType(HLS)) && ('ManagedMediaSource' in window || !('MediaSource' in window))

/** Whether streams can be played here, by the element itself or with help. */
export const canPlayStreams = (element: HTMLVideoElement) => Boolean(element.canPlayType(HLS)) || 'MediaSource' in window

/** Plays a file, or a stream also where the element itself cannot; a stream's failure is the element's `error`. */
export function attachVideo(element: HTMLVideoElement, src: string, { hls }: { hls: boolean }): Stop {
  let stopped = false
  let destroyStream = () => {}
  if (!hls || playsNatively(element)) {
    element.src = src
  }
  else {
    import('hls.js').then(({ default: Hls }) => {
      if (stopped)
        return
      const stream = new Hls()
      destroyStream = () => stream.destroy()
      stream.on(Hls.Events.ERROR, (_, { fatal }) => fatal && element.dispatchEvent(new Event('error')))
      stream.loadSource(src)
      stream.attachMedia(element)
    })
  }
  return () => {
    stopped = true
    destroyStream()
    element.removeAttribute('src')
    element.load()
  }
}
