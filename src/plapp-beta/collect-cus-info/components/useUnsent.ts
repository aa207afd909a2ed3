import type { Answers, FieldAnswer } from '@/utils/answers'
import { unsent } from '@/components/unsent'
import { answerOf } from '@/utils/answers'

/** The answers to one table that the server doesn't have yet. */
export function useUnsent(table: string) {
  const kept = unsent<Answers>(`table_${table}`)
  const read = () => kept.read() ?? {}

  return {
    read,
    keep: (fieldId: string, answered: FieldAnswer) => kept.keep({ ...read(), [fieldId]: answerOf(answered) }),
    /** Drops the answers that the server has now. What the user has changed since then is kept. */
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
