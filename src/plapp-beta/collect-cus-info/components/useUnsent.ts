import type { Answered, TableField } from '@/utils/answers'
import { unsent } from '@/components/unsent'

type Answers = Record<string, Answered>

/** Answers that no server has yet. One table at a time. */
export function useUnsent() {
  let kept = unsent<Answers>('table')
  const read = () => kept.read() ?? {}
  const write = (answers: Answers) => Object.keys(answers).length ? kept.keep(answers) : kept.drop()

  return {
    open: (table: string) => void (kept = unsent(`table_${table}`)),
    /** Puts them back into the questions. */
    restore<Field extends TableField>(fields: Field[]): Field[] {
      const answers = read()
      return fields.map(field => ({ ...field, ...answers[field.fieldId] }))
    },
    keep(fieldId: string, { value, valueId, valueStructs }: Answered): void {
      write({ ...read(), [fieldId]: { value, valueId, valueStructs } })
    },
    read,
    /** The server has them; what was typed since stays. */
    sent(answers: Answers): void {
      const isSent = (fieldId: string, answered: Answered) => JSON.stringify(answered) === JSON.stringify(answers[fieldId])
      const left = Object.entries(read()).filter(([fieldId, answered]) => !isSent(fieldId, answered))
      write(Object.fromEntries(left))
    },
    clear: () => kept.drop(),
  }
}
