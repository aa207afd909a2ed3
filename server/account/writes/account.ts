import type { Ask } from '../../core/asUser'
import type { Endpoint } from '@/api/endpoint'
import { vi } from 'vitest'
import {
  getSmsCode,
  login,
  loginModifyConfirm,
  loginModifyPrepare,
  loginModifyPrepareNew,
  loginModifyValidate,
  logout,
  logoutDeregister,
  logoutResetSmsCode,
  resetConfirm,
  resetSmsCode,
  switchTenant,
  tokenValidate,
  updateAvatar,
  updateName,
  updateWorkYear,
  verificationCode,
} from '@/api/account'
import { uploadFiled } from '@/api/file'
import { changes, reads } from '../../core/writes'
import { DEMO_CODE, DEMO_PASSWORD } from '../people'

const phone = '13600002106'
const code = DEMO_CODE
const anyone = { open: 'anyone' } as const
const everybody = { open: 'public' } as const
/** One changes the phone number, the other deletes the account. So no other request here uses these two. */
const [moving, leaving] = ['13600002110', '13600002107']
const moved = '13600002199'

function codeFor(endpoint: Endpoint<{ phone: string }>, to = phone) {
  return async (ask: Ask) => {
    const { data: { token } } = await ask(endpoint, { phone: to })
    return { token, code }
  }
}
async function loginCode(ask: Ask) {
  const { data: { token } } = await ask(getSmsCode, { username: phone })
  return { username: phone, token, code }
}
async function verifiedCode(ask: Ask, number = phone) {
  const ticket = await codeFor(loginModifyPrepare, number)(ask)
  await ask(loginModifyValidate, ticket)
  return ticket
}

export default [
  changes(getSmsCode, { username: phone }, everybody),
  changes(verificationCode, loginCode, everybody),
  changes(login, { username: phone, password: DEMO_PASSWORD }, everybody),
  changes(resetSmsCode, { phone }, everybody),
  changes(resetConfirm, async ask => ({ ...await codeFor(resetSmsCode)(ask), password: DEMO_PASSWORD }), everybody),
  changes(switchTenant, { tenantId: '302' }, anyone),
  changes(updateName, { name: '陈婉清' }, anyone),
  changes(updateWorkYear, { workYears: '7' }, anyone),
  changes(updateAvatar, async ask => ({ avatar: (await ask(uploadFiled, { file: new File(['x'], 'a.png') })).id }), anyone),
  changes(loginModifyPrepare, { phone }, { ...anyone, by: phone }),
  changes(loginModifyValidate, codeFor(loginModifyPrepare), { ...anyone, by: phone }),
  changes(loginModifyPrepareNew, async ask => ({ phone: '13600002198', token: (await verifiedCode(ask)).token }), { ...anyone, by: phone }),
  changes(loginModifyConfirm, async (ask) => {
    const { token } = await verifiedCode(ask, moving)
    const terminal = vi.spyOn(console, 'info')
    await ask(loginModifyPrepareNew, { phone: moved, token })
    return { phone: moved, token, code: String(terminal.mock.lastCall).slice(-6) }
  }, { by: moving }),
  changes(logoutResetSmsCode, { phone }, { ...anyone, by: phone }),
  changes(logoutDeregister, codeFor(logoutResetSmsCode, leaving), { by: leaving }),
  changes(logout, undefined, anyone),
]

export const reading = reads(tokenValidate)
