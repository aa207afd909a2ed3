/** Cards of the cockpit that a project has put away. */
export const hiddenCards = new Map<string, string[]>()

export const isHidden = (estateId: string, cardId: string) => Boolean(hiddenCards.get(estateId)?.includes(cardId))

export function showCard(estateId: string, cardId: string, hasShow: boolean): void {
  const others = (hiddenCards.get(estateId) ?? []).filter(id => id !== cardId)
  hiddenCards.set(estateId, hasShow ? others : [...others, cardId])
}
