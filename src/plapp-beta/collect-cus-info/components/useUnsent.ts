import type { Answered, TableField } from '@/utils/answers'
import { get, remove, set } from '@/kit/storage'
import { getUserInfoSync } from '@/pl-base/utils/storage'

type Answers = Record<string, Answered>

/** Answers that no server has yet: they outlive the page and a lost network. One table at a time. */
export function useUnsent() {
  let key = ''
  const read = () => get<Answers>(key) ?? {}
  const write = (answers: Answers) => Object.keys(answers).length ? set(key, answers) : remove(key)

  return {
    open: (table: string) => void (key = `_AI_DIZEV_UNSENT_${getUserInfoSync().id}_${table}`),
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
    clear: () => remove(key),
  }
}
