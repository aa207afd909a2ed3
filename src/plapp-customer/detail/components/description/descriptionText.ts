import type { CopyField } from '@/api/customerDetail'

/** Messengers take no more. */
const LIMIT = 3500

export function descriptionText(fields: CopyField[]) {
  return fields
    .filter(({ hasShow }) => hasShow === 1)
    .map(({ fieldName, fieldValue }) => `${fieldName}:${fieldValue ?? ''}\n`)
    .join('')
    .slice(0, LIMIT)
}
