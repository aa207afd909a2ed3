import { get, set } from '@/kit/storage'
import { storageKey } from './storage'

// Also offered to the outside, with `storage.ts`: some of it has no caller in the app.

export interface ImCard { userID: string, nick?: string, avatar?: string, account?: string }

export const getImLoginedData = () => get<Record<string, unknown>>(storageKey.imLoginedData) ?? {}
export const setImLoginedData = (data: object = {}) => set(storageKey.imLoginedData, data)

const imCards = () => get<Record<string, ImCard>>(storageKey.imUserInfo) ?? {}
export const getImUserInfoSync = (userID: string) => (userID && imCards()[userID]) || {} as Partial<ImCard>
export const getImUserInfo = async (account: string) => imCards()[account]
export const getAllImUserInfo = async () => Object.values(imCards())
export const setImUserInfo = (cards: ImCard[]) => set(storageKey.imUserInfo, Object.fromEntries(cards.map(card => [card.userID, card])))
export const updateImUserInfo = (card: ImCard) => set(storageKey.imUserInfo, { ...imCards(), [card.account ?? '']: card })
