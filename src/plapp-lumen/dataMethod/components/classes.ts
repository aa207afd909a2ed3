import type { CardGroup, CardInfo } from '@/api/analyticsMethod'

/** Each class lists every card of the catalogue, chosen or not, in the order of the class. */
export interface Entry extends CardInfo { checked: boolean }
export interface CardClass extends Omit<CardGroup, 'cardInfoList'> { cardInfoList: Entry[] }

const CLASS_NAME = '自定义分类'

const toUncheckedEntries = (catalogue: CardInfo[]) => catalogue.map(card => ({ ...card, rank: 0, checked: false }))

/** A card that the catalogue no longer has is left out. */
export function classOf(group: CardGroup, catalogue: CardInfo[]): CardClass {
  const entries = toUncheckedEntries(catalogue).map((entry) => {
    const card = group.cardInfoList?.find(({ cardInfoId }) => cardInfoId === entry.cardInfoId)
    return card ? { ...card, checked: true } : entry
  })
  return { ...group, cardInfoList: entries.sort((a, b) => a.rank - b.rank) }
}

export function newClass(classes: CardClass[], catalogue: CardInfo[]): CardClass {
  const count = classes.filter(({ name }) => name.includes(CLASS_NAME)).length
  return { groupId: String(Date.now()), name: `${CLASS_NAME}${count + 1}`, rank: 0, cardInfoList: toUncheckedEntries(catalogue) }
}

export const chosenIn = (entries: Entry[]) => entries.filter(({ checked }) => checked)

/** Puts the chosen cards into a new order. The other cards keep their places. */
export function arrange(entries: Entry[], chosen: Entry[]): Entry[] {
  const next = chosen.values()
  return entries.map(entry => entry.checked ? next.next().value! : entry)
}

export function toggle(entries: Entry[], entry: Entry): Entry[] {
  return entries.map(other => other === entry ? { ...entry, checked: !entry.checked } : other)
}

/** The classes as the server stores them, with the chosen cards only. */
export function groupsOf(classes: CardClass[]): CardGroup[] {
  return classes.map((group, rank) => ({
    ...group,
    rank,
    cardInfoList: chosenIn(group.cardInfoList).map(({ checked, ...card }, rank) => ({ ...card, rank })),
  }))
}
