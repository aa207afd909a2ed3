import type { Tenant } from '@/api/account'
import { getSmsCode, login, logout, switchTenant, tokenValidate, userInfo, verificationCode } from '@/api/account'
import { accIdOf, CHAT_APP } from '../../chat/accounts'
import { answer, answerAnyone, refuse } from '../../core/http'
import { checkCode, removeTicket, sendCode } from '../codes'
import { tenantOf } from '../organization'
import { personByPhone, rightsOf, roleOf, userRecord } from '../people'
import { closeSession, findMe, openSession } from '../sessions'

answerAnyone(getSmsCode, ({ username }) => ({ token: sendCode('login', username) }))

answerAnyone(verificationCode, ({ username, token, code }) => {
  if (checkCode('login', token, code) !== username)
    refuse('请先获取该手机号的验证码')
  const person = personByPhone(username) ?? refuse('账号不存在')
  removeTicket(token)
  return openSession(person)
})

answerAnyone(login, ({ username, password }) => {
  const person = personByPhone(username)
  return person && person.password === password ? openSession(person) : refuse('账号或密码错误')
})

answerAnyone(tokenValidate, ({ token }) => ({ validate: Boolean(findMe(token)) }))

answer(logout, (_, { token }) => {
  closeSession(token)
  return null
})

answer(switchTenant, ({ tenantId }, { person, session }) => {
  const tenant = person.posts.some(post => post.tenantId === tenantId) && tenantOf(tenantId)
  if (!tenant)
    refuse('没有进入该租户的权限')
  if (session.tenantId !== tenantId)
    Object.assign(session, { tenantId, estateId: '' })
  return { id: tenant.id, name: tenant.name }
})

const toTenantSummary = ({ id, name, showName, logo }: Omit<Tenant, 'userStatus'>) => ({ id, name, showName, logo })

answer(userInfo, (_, { person, session: { tenantId }, post: active, chatToken }) => {
  const post = person.posts.find(post => post.tenantId === tenantId)
  const tenant = post && tenantOf(post.tenantId)
  const roles = [active?.tenantRole, ...active?.estates.map(({ role }) => role) ?? []]
  return {
    userinfo: userRecord(person),
    tenant: tenant ? { ...toTenantSummary(tenant), status: tenant.status, userStatus: post.userStatus } : null,
    tenantList: person.posts.map(({ tenantId }) => toTenantSummary(tenantOf(tenantId)!)),
    role: roleOf(roles.find(Boolean)),
    roles: [...new Set(roles)].flatMap(role => roleOf(role) ?? []),
    permissions: rightsOf(roles),
    im: { appKey: CHAT_APP, accId: accIdOf(person.id), token: chatToken },
  }
})
