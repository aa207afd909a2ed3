import type { Preference } from '@/api/report'

/** A user who has never chosen gets all sections. */
export const getShownSections = (stored: Preference | null | undefined, list: Record<string, string>) => stored?.select ?? Object.keys(list)
