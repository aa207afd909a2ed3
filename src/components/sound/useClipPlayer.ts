import { computed, reactive, watch } from 'vue'
import { toast } from '@/kit/feedback'
import { useAudioEngine } from './useAudioEngine'

/** A part of a recording. Its times are in milliseconds, as numbers or as text. */
export interface Clip { url: string, beginTime: number | string, endTime: number | string }

/** Begins and ends at full seconds, slightly before and after the part, so that no word is cut off. */
const roundedRange = (begin: number, end: number): [number, number] => [Math.floor(begin), Math.floor(end) + 1]

/** Plays one part of a recording, and stops at its end. The next play starts at its beginning. A new part does not play by itself. */
export function useClipPlayer(clip: () => Clip | undefined, { rounded = () => false }: { rounded?: () => boolean } = {}) {
  const range = computed(() => {
    const [begin, end] = [Number(clip()?.beginTime ?? 0) / 1000, Number(clip()?.endTime ?? 0) / 1000]
    return rounded() ? roundedRange(begin, end) : [begin, end] as const
  })
  const audio = useAudioEngine(() => clip()?.url ?? '', { start: () => range.value[0] })

  watch(() => audio.position, position => audio.playing && position >= range.value[1] && audio.stop(), { flush: 'sync' })

  return reactive({
    playing: computed(() => audio.playing),
    /** The position within the part, in seconds. */
    second: computed(() => Math.max(0, audio.position - range.value[0])),
    length: computed(() => Math.max(0, range.value[1] - range.value[0])),
    toggle: () => clip()?.url ? audio.toggle() : toast('音频地址错误'),
    stop: audio.stop,
  })
}
