import type { Hit, Sentence } from '@/api/audio'
import type { AudioEngine } from '@/components/sound/useAudioEngine'
import type { Transcript } from '@/components/transcript/useTranscript'
import { computed, reactive, ref } from 'vue'
import { openPromptEditor } from '@/components/rules/promptEditor'
import { customReport } from '@/pl-base/track'
import { splitByKey } from '@/utils/marks'
import { debounce } from '@/utils/pace'

type FoundItem = Pick<Hit, 'beginTime' | 'endTime' | 'matches'> & Partial<Hit>

/** A talk point with its places in the recording, or a searched word, which has no id. */
export interface FoundGroup { id?: string, modelId?: string, val: string, ground?: string, hitItemList: FoundItem[] }

/** Each occurrence is an item of its own. */
function findWord(sentences: Sentence[], word: string): FoundItem[] {
  return sentences.flatMap(({ beginTime, endTime, text }) =>
    splitByKey(text, word, true).filter(({ marked }) => marked).map(() => ({ beginTime, endTime, matches: [word] })))
}

/** Steps through the places where a talk point or a word was found in a recording. */
export function useHits(transcript: Transcript, audio: AudioEngine) {
  const group = ref<FoundGroup>()
  /** Counted from 1; 0 when nothing was found. */
  const page = ref(0)
  const item = computed(() => group.value?.hitItemList[page.value - 1])

  /** While the sound plays, it jumps to the place; otherwise the transcript scrolls there. */
  const showHit = debounce(() => {
    if (!item.value)
      return
    const { beginTime, endTime } = item.value
    if (!audio.playing)
      transcript.show(beginTime)
    else if (transcript.position <= beginTime || transcript.position >= endTime)
      transcript.seek(beginTime)
  }, 200)

  /** For a talk point without hits, the sheet with its key words opens instead. */
  function open(newGroup?: FoundGroup): void {
    if (newGroup?.id && !newGroup.hitItemList.length)
      return void openPromptEditor(newGroup.id)
    group.value = newGroup
    page.value = newGroup?.hitItemList.length ? 1 : 0
    if (item.value)
      transcript.show(item.value.beginTime)
  }

  return reactive({
    group,
    page,
    item,
    /** The current place with its colour: the transcript marks it. */
    found: computed(() => item.value && { ...item.value, ground: group.value?.ground }),
    open,
    close: () => open(),
    search: (word: string) => {
      open(word ? { val: word, hitItemList: findWord(transcript.sentences, word) } : undefined)
      if (word)
        customReport('button_click', { button_title: '录音详情:文本搜索' })
    },
    go: (to: number) => {
      if (!group.value?.hitItemList[to - 1])
        return
      page.value = to
      showHit()
    },
  })
}

export type Hits = ReturnType<typeof useHits>
