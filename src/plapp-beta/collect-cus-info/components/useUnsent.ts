import type { Answers, FieldAnswer } from '@/utils/answers'
import { unsent } from '@/components/unsent'
import { answerOf } from '@/utils/answers'

/** Answers to one table that no server has yet. */
export function useUnsent(table: string) {
  const kept = unsent<Answers>(`table_${table}`)
  const read = () => kept.read() ?? {}

  return {
    read,
    keep: (fieldId: string, answered: FieldAnswer) => kept.keep({ ...read(), [fieldId]: answerOf(answered) }),
    /** The server has them; what was typed since stays. */
    markSent(answers: Answers): void {
      const isSent = (fieldId: string, answered: FieldAnswer) => JSON.stringify(answered) === JSON.stringify(answers[fieldId])
      const left = Object.entries(read()).filter(([fieldId, answered]) => !isSent(fieldId, answered))
      if (left.length)
        kept.keep(Object.fromEntries(left))
      else
        kept.drop()
    },
    clear: kept.drop,
  }
}
