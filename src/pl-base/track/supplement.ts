import { get, set } from '@/kit/storage'

export const SUPPLEMENT = '_PL_TRACK_FIELDS'

/** Adds these fields to every later event, also after a restart. */
export const updateCustomFields = (fields: Record<string, unknown>) => set(SUPPLEMENT, { ...get<object>(SUPPLEMENT), ...fields })
