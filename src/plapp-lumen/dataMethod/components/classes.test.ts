import type { CardInfo } from '@/api/analyticsMethod'
import { expect, it } from 'vitest'
import { arrange, chosenIn, classOf, groupsOf, newClass, toggle } from './classes'

const card = (cardInfoId: string, rank = 0): CardInfo => ({ cardInfoId, type: 'visit', name: cardInfoId, hasUse: true, config: '', rank })
const catalogue = ['a', 'b', 'c', 'd'].map((id, at) => card(id, at))
const ids = (cards: CardInfo[]) => cards.map(({ cardInfoId }) => cardInfoId).join('')

it('keeps the chosen cards of a class in the user\'s order', () => {
  const boardClass = classOf({ groupId: '1', name: 'x', rank: 3, cardInfoList: [card('d', 0), card('b', 1), card('gone', 2)] }, catalogue)
  expect(ids(chosenIn(boardClass.cardInfoList)), 'the catalogue no longer has one').toBe('db')

  const a = boardClass.cardInfoList.find(({ cardInfoId }) => cardInfoId === 'a')!
  const more = toggle(boardClass.cardInfoList, a)
  expect(ids(chosenIn(more)), 'a card comes in at its place in the list').toBe('adb')

  const arranged = arrange(more, chosenIn(more).reverse())
  const [saved] = groupsOf([{ ...boardClass, cardInfoList: arranged }])
  expect(saved).toMatchObject({ rank: 0, cardInfoList: [{ cardInfoId: 'b', rank: 0 }, { cardInfoId: 'd', rank: 1 }, { cardInfoId: 'a', rank: 2 }] })
  expect(saved!.cardInfoList[0]).not.toHaveProperty('checked')
})

it('numbers new classes by how many there are', () => {
  const first = newClass([], catalogue)
  const second = newClass([first], catalogue)
  expect([first, second, newClass([second], catalogue)].map(({ name }) => name)).toEqual(['自定义分类1', '自定义分类2', '自定义分类2'])
})
