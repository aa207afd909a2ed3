import { fromDate } from '@/utils/date'

export const formatTimestamp = (time: number) => fromDate(time, 'yyyy-MM-dd hh:mm:ss')
export const maskedPhone = (phone: string) => phone.replace(/^(\d{3})\d{4}/, '$1****')

const normalizeText = (text: string) => text.normalize('NFKC').toLowerCase()
/** Ignores upper and lower case, and whether characters are full-width or half-width. */
export const containsText = (text: string, searched: string) => normalizeText(text).includes(normalizeText(searched))
