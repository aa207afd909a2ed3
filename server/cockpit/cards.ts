/** The cards that a manager has hidden in a project's cockpit, by the project's id. */
export const hiddenCards = new Map<string, string[]>()

export const isHidden = (estateId: string, cardId: string) => Boolean(hiddenCards.get(estateId)?.includes(cardId))

export function setCardVisible(estateId: string, cardId: string, hasShow: boolean): void {
  const others = (hiddenCards.get(estateId) ?? []).filter(id => id !== cardId)
  hiddenCards.set(estateId, hasShow ? others : [...others, cardId])
}
