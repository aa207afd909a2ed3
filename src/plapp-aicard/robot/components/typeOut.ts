import type { ChatEntry, Talk } from '@/work/assistant/talk'
import { onScopeDispose } from 'vue'
import { customReport } from '@/pl-base/track'

const LETTER_MS = 50

/** Shows an answer letter by letter, although it arrived as a whole. Until it is complete, the user can't ask again. */
export function useTyping() {
  let timer: ReturnType<typeof setInterval>
  onScopeDispose(() => clearInterval(timer))

  return (talk: Pick<Talk, 'sending'>, answer: ChatEntry) => {
    const letters = [...answer.text ?? '']
    let shown = 1
    answer.text = letters[0] ?? ''
    talk.sending = letters.length > 1
    timer = setInterval(() => {
      answer.text = letters.slice(0, ++shown).join('')
      if (shown < letters.length)
        return
      clearInterval(timer)
      talk.sending = false
    }, LETTER_MS)
  }
}

export const reportQuestion = () => customReport('button_click', { button_title: 'AI助理:搜索问题' })
