import { fromDate } from '@/utils/date'

export const clock = (time: number) => fromDate(time, 'yyyy-MM-dd hh:mm:ss')
export const maskedPhone = (phone: string) => phone.replace(/^(\d{3})\d{4}/, '$1****')
