import type { CopyField } from '@/api/customerDetail'

export function descriptionText(fields: CopyField[]) {
  return fields
    .filter(({ hasShow }) => hasShow === 1)
    .map(({ fieldName, fieldValue }) => `${fieldName}:${fieldValue ?? ''}\n`)
    .join('')
}
