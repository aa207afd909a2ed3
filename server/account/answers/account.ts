import type { Person } from '../people'
import {
  getMe,
  loginModifyConfirm,
  loginModifyPrepare,
  loginModifyPrepareNew,
  loginModifyValidate,
  logoutDeregister,
  logoutResetSmsCode,
  resetConfirm,
  resetSmsCode,
  updateAvatar,
  updateName,
  updateWorkYear,
} from '@/api/account'
import { leaveAllGroups } from '../../chat/groupAnswers'
import { uploads, uploadUrl } from '../../core/files'
import { answer, answerAnyone, newId, refuse } from '../../core/http'
import { checkCode, removeTicket, sendCode } from '../codes'
import { personByPhone, userRecord } from '../people'
import { closeSessionsOf } from '../sessions'
import { removeFromStaff } from '../staff'

function checkPassword(text: string): void {
  const kinds = [/\d/, /[a-z]/, /[A-Z]/].filter(kind => kind.test(text)).length
  if (text.length < 8 || text.length > 20 || kinds < 2)
    refuse('密码长度8-20位，需包含数字、大小写字母其中两类')
}

answerAnyone(resetSmsCode, ({ phone }) => ({ token: sendCode('password', phone) }))
answerAnyone(resetConfirm, ({ token, code, password }) => {
  const person = personByPhone(checkCode('password', token, code)) ?? refuse('账号不存在')
  checkPassword(password)
  person.password = password
  removeTicket(token)
  closeSessionsOf(person.id)
  return null
})

// ── The signed-in user's own number ─────────────────────────────────────────

function checkUserPhone({ phone: userPhone }: Person, phone: string): string {
  return phone === userPhone ? userPhone : refuse('手机号与当前账号不一致')
}

/** SMS tickets with which a user has proved that the old phone number is theirs, and the id of that user. */
const verifiedTickets = new Map<string, string>()

answer(loginModifyPrepare, ({ phone }, { person }) => ({ token: sendCode('phone', checkUserPhone(person, phone)) }))
answer(loginModifyValidate, ({ token, code }, { person }) => {
  checkUserPhone(person, checkCode('phone', token, code))
  verifiedTickets.set(token, person.id)
  return null
})
answer(loginModifyPrepareNew, ({ phone, token }, { person }) => {
  if (verifiedTickets.get(token) !== person.id)
    refuse('身份验证已失效，请重新验证')
  if (personByPhone(phone))
    refuse('该手机号已被使用')
  sendCode('phone', phone, token)
  return null
})
answer(loginModifyConfirm, ({ phone, token, code }, { person }) => {
  if (verifiedTickets.get(token) !== person.id || checkCode('phone', token, code) !== phone || personByPhone(phone))
    refuse('请先获取新手机号的验证码')
  person.phone = phone
  verifiedTickets.delete(token)
  removeTicket(token)
  closeSessionsOf(person.id)
  return null
})

answer(logoutResetSmsCode, ({ phone }, { person }) => ({ token: sendCode('deregister', checkUserPhone(person, phone)) }))
answer(logoutDeregister, ({ token, code }, { person }) => {
  checkUserPhone(person, checkCode('deregister', token, code))
  // The record stays, because colleagues still see who received a visitor. Without a phone number, and with a random password, nobody can sign in to it.
  Object.assign(person, { phone: '', password: newId(), posts: [] })
  removeFromStaff(person.id)
  leaveAllGroups(person.id)
  removeTicket(token)
  closeSessionsOf(person.id)
  return null
})

// ── Profile ─────────────────────────────────────────────────────────────────

answer(getMe, (_, { person }) => userRecord(person))
answer(updateName, ({ name }, { person }) => {
  const chosen = name.trim() || refuse('姓名不能为空')
  person.name = chosen.length > 50 ? refuse('姓名不能超过50个字') : chosen
  return userRecord(person)
})
answer(updateWorkYear, ({ workYears }, { person }) => {
  person.workYears = workYears
  return userRecord(person)
})
answer(updateAvatar, ({ avatar }, { person }) => {
  person.avatar = uploads.has(avatar) ? { id: avatar, url: uploadUrl(avatar) } : refuse('图片不存在')
  return userRecord(person)
})
