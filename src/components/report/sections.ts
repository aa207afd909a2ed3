import type { Preference } from '@/api/report'

/** A user who has never chosen gets all sections. */
export const getShownSections = (known: Preference | null | undefined, list: Record<string, string>) => known?.select ?? Object.keys(list)
