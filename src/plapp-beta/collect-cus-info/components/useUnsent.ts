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
    keep: (fieldId: string, { value, valueId, valueStructs }: Answered) => write({ ...read(), [fieldId]: { value, valueId, valueStructs } }),
    read,
    /** The server has them; what was typed since stays. */
    sent(answers: Answers): void {
      write(Object.fromEntries(Object.entries(read()).filter(([fieldId, answered]) => JSON.stringify(answered) !== JSON.stringify(answers[fieldId]))))
    },
    clear: () => kept.drop(),
  }
}
