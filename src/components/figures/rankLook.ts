/** The first three rows of a ranking are highlighted: in blue, or in red if the ranking lists the worst. */
export function rankLook(rank: number, worst: boolean): { row: string, rank: string } {
  if (rank > 3)
    return { row: '', rank: 'text-hint' }
  return worst
    ? { row: 'bg-linear-to-r from-[#fff5f2] to-white', rank: 'text-danger' }
    : { row: 'bg-linear-to-r from-brand-soft to-white', rank: 'text-brand' }
}
