import { randomInt } from 'node:crypto'
import { newId, refuse } from '../core/http'
import { LimitedMap } from '../core/limitedMap'
import { DEMO_CODE, personByPhone } from './people'

type Purpose = 'login' | 'password' | 'phone' | 'deregister'
interface Ticket { purpose: Purpose, phone: string, code: string, expires: number, guesses: number }

const CODE_VALID_MS = 10 * 60000
const MAX_GUESSES = 5
const tickets = new LimitedMap<string, Ticket>(5000)

/** Prints the SMS code in the terminal instead of sending it. With the `token` of an earlier code, the new code replaces that one. */
export function sendCode(purpose: Purpose, phone: string, token: string = newId()): string {
  if (!/^1[3-9]\d{9}$/.test(phone))
    refuse('手机号格式错误')
  const code = personByPhone(phone) ? DEMO_CODE : String(randomInt(100000, 999999))
  tickets.set(token, { purpose, phone, code, expires: Date.now() + CODE_VALID_MS, guesses: 0 })
  console.info(`SMS to ${phone}: ${code}`)
  return token
}

/** Checks the code and returns the phone number that it was sent to. After a wrong code the user may try again, `MAX_GUESSES` times in all. */
export function checkCode(purpose: Purpose, token: string, code: string): string {
  const ticket = tickets.get(token)
  if (ticket?.purpose !== purpose || ticket.expires < Date.now() || ticket.guesses >= MAX_GUESSES)
    refuse('验证码已失效，请重新获取')
  if (ticket.code !== code) {
    ticket.guesses++
    refuse('验证码错误')
  }
  return ticket.phone
}

export const removeTicket = (token: string) => tickets.delete(token)
