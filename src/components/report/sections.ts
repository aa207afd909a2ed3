import type { Preference } from '@/api/report'

/** Whoever has chosen nothing gets everything. */
export const chosenSections = (known: Preference | null | undefined, list: Record<string, string>) => known?.select ?? Object.keys(list)
