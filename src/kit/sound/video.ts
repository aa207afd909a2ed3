import type { Stop } from '../events'

const HLS = 'application/vnd.apple.mpegurl'

/** Safari plays streams well by itself. Android browsers and Chrome claim that they can, but some streams stay black or freeze. */
const playsNatively = (element: HTMLVideoElement) => Boolean(element.canPlayType(HLS)) && ('ManagedMediaSource' in window || !('MediaSource' in window))

/** Whether this browser can play streams, by itself or through hls.js. */
export const canPlayStreams = (element: HTMLVideoElement) => Boolean(element.canPlayType(HLS)) || 'MediaSource' in window

/** Plays a file or a stream. If the element cannot play the stream by itself, hls.js does. If the stream fails, the element gets an `error` event. */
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
