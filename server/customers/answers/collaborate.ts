import type { Me } from '../../account/sessions'
import type { Collaboration } from '../collaborations'
import type { Customer } from '../customers'
import type { CollaboratorRight, LinkData, ShareConfig, Viewer } from '@/api/collaborate'
import {
  collaborateBaseInfo,
  collaborateViewLog,
  deleteAllMembersApi,
  deleteMembersApi,
  getCollaborateConfigApi,
  getCollaborateLinkApi,
  getMembersApi,
  getOutCusInfoApi,
  getProjectMemberApi,
  outValidateLink,
  postCollaborateConfigApi,
  postMembersApi,
  putMembersApi,
  viewLogList,
} from '@/api/collaborate'
import { authorityEnum } from '@/utils/labels/customer'
import { firstCharacters } from '@/utils/text'
import { projectName, projectOf } from '../../account/organization'
import { findAssignment, personOf, staffIn } from '../../account/people'
import { card, openButton, rows } from '../../chat/cards'
import { notify } from '../../chat/notify'
import { answer, answerAnyone, refuse } from '../../core/http'
import { maskedPhone } from '../../core/texts'
import { addView, closeLink, collaborationBy, collaborationByLink, collaborationOf, collaborationOfMember, grantAccess, isLinkValid, openLink } from '../collaborations'
import { collaborationForToken, customerFor } from '../customerAccess'
import { lastVisitOf, latestEventTime, visitStage } from '../customerFacts'
import { customerOf } from '../customers'

const oneOf = <T>(allowed: readonly T[], value: unknown) => allowed.find(one => one === value) ?? refuse('参数不正确')
const customerIn = ({ customerId }: Collaboration) => customerOf(customerId)!

/** Only the consultant decides who else may see a customer. */
function collaborationForOwner(me: Me, customer?: Customer): Collaboration {
  return customer?.consultantId === me.userId && findAssignment(me.post, customer.estateId) ? collaborationOf(customer) : refuse('只有归属销售可以分享客户')
}
function checkOwner(me: Me, collaboration?: Collaboration): Collaboration {
  return collaborationForOwner(me, collaboration && customerIn(collaboration))
}

// ── The link ────────────────────────────────────────────────────────────────

answer(getCollaborateConfigApi, ({ tavoId }, me): ShareConfig => {
  const { id, link, members } = collaborationForOwner(me, customerFor(me, tavoId))
  return {
    id,
    linkSwitch: Number(isLinkValid(link)),
    // A link that is off has no visibility here, so 分享到微信 opens it again for collaborators only.
    linkVisibility: isLinkValid(link) ? link.visibility : null,
    linkExpire: link.days,
    status: Number(members.length > 0),
  }
})

answer(postCollaborateConfigApi, ({ id, linkSwitch, linkVisibility, linkExpire }, me) => {
  const collaboration = checkOwner(me, collaborationBy(id))
  if (linkSwitch)
    openLink(collaboration, oneOf([0, 1, 2] as const, linkVisibility ?? 0), oneOf([7, 14] as const, linkExpire ?? 7))
  else
    closeLink(collaboration)
  return null
})

answer(getCollaborateLinkApi, ({ collaborateId }, me) => {
  const { link } = checkOwner(me, collaborationBy(collaborateId))
  return isLinkValid(link) ? `/#/plapp-customer/share-detail/index?token=${link.token}` : refuse('链接分享未开启')
})

function viewersOf(views: Map<string, number>, who: (key: string, at: number) => Partial<Viewer>): Viewer[] {
  return [...views].map(([userKey, count], at) => ({ userKey, count, ...who(userKey, at) }))
}
const nameAndAvatarOf = (userId: string) => ({ name: personOf(userId)!.name, avatar: personOf(userId)!.avatar?.url })

answer(viewLogList, ({ collaborateId, userType }, me) => {
  const { views: { inside, outside } } = checkOwner(me, collaborationBy(collaborateId))
  return {
    innerMembers: viewersOf(inside, (id) => {
      const { name: userName, avatar } = nameAndAvatarOf(id)
      return { userName, avatar }
    }),
    outMembers: userType === '0' ? [] : viewersOf(outside, (_, at) => ({ userName: `访客${at + 1}` })),
  }
})

// ── Collaborators ───────────────────────────────────────────────────────────

answer(getProjectMemberApi, ({ searchKey }, me) => staffIn(me.estateId)
  .filter(({ id, name }) => id !== me.userId && name.includes(searchKey.trim()))
  .map(({ id }) => ({ id, ...nameAndAvatarOf(id), estateName: projectName(me.estateId) })))

answer(getMembersApi, ({ collaborateId }, me) => {
  const { members } = checkOwner(me, collaborationBy(collaborateId))
  return members.map(member => ({ ...member, ...nameAndAvatarOf(member.userId) }))
})

const rightFrom = (authority: unknown): CollaboratorRight => oneOf(['VIEW', 'EDIT'] as const, authority)

answer(postMembersApi, ({ collaborateId, comment, members }, me) => {
  const collaboration = checkOwner(me, collaborationBy(collaborateId))
  const { id, name, estateId } = customerIn(collaboration)
  const colleagues = staffIn(estateId).filter(person => person.id !== me.userId)
  const invited = members.map(({ userId, authority }) => ({
    person: colleagues.find(({ id }) => id === userId) ?? refuse('该用户不在项目内'),
    authority: rightFrom(authority),
  }))
  for (const { person, authority } of invited) {
    grantAccess(collaboration, person.id, authority)
    const facts = { 邀请人: me.person.name, 客户: name, 权限: authorityEnum[authority], ...comment && { 备注: firstCharacters(comment, 100) } }
    notify([person], card(2, '客户协作邀请', rows(facts), [openButton('查看客户', '/plapp-customer/detail/index', { id, collaborateId })], estateId))
  }
  return null
})

const collaborationWithMember = (me: Me, memberId: string) => checkOwner(me, collaborationOfMember(memberId))

answer(putMembersApi, ({ id, authority }, me) => {
  const collaboration = collaborationWithMember(me, id)
  grantAccess(collaboration, collaboration.members.find(member => member.id === id)!.userId, rightFrom(authority))
  return null
})
answer(deleteMembersApi, ({ id }, me) => {
  const { members } = collaborationWithMember(me, id)
  members.splice(members.findIndex(member => member.id === id), 1)
  return null
})
answer(deleteAllMembersApi, ({ collaborateId }, me) => {
  checkOwner(me, collaborationBy(collaborateId)).members.length = 0
  return null
})

// ── Visitors with the link ──────────────────────────────────────────────────

answerAnyone(outValidateLink, ({ token }): LinkData => {
  const collaboration = collaborationByLink(token)
  if (!collaboration?.link.on)
    return { status: 'invalid', invalidReason: collaboration ? '链接分享已关闭' : '', collaborateId: '', tavoId: '', tenantId: '', estateId: '' }
  const { id: tavoId, estateId } = customerIn(collaboration)
  return {
    status: isLinkValid(collaboration.link) ? 'valid' : 'expired',
    collaborateId: collaboration.id,
    visibility: collaboration.link.visibility ?? 0,
    tavoId,
    tenantId: projectOf(estateId)!.tenantId,
    estateId,
  }
})

answerAnyone(collaborateBaseInfo, ({ token }) => {
  const collaboration = collaborationForToken(token)
  const consultant = personOf(customerIn(collaboration).consultantId)!
  const viewCounts = [...collaboration.views.outside.values()]
  return { shareName: consultant.name, lookCount: viewCounts.reduce((sum, count) => sum + count, 0) }
})

answerAnyone(collaborateViewLog, ({ linkToken, userKey }) => {
  addView(collaborationForToken(linkToken).views.outside, String(userKey).slice(0, 64))
  return null
})

/** Like a row of the customer list, but without tags, reminders and scores. */
answerAnyone(getOutCusInfoApi, ({ token }) => {
  const customer = customerIn(collaborationForToken(token))
  const { id, name, phone, avatar, gender, intent, deal, valid } = customer
  return {
    id,
    cusName: name,
    cusPhone: maskedPhone(phone),
    avatar,
    gender,
    consultantName: personOf(customer.consultantId)!.name,
    valid: Number(valid),
    intentLevel: intent,
    dealStatus: deal,
    hasVisit: Boolean(lastVisitOf(customer)),
    visitStatus: visitStage(customer),
    calcuDealStatus: deal > 1,
    tempEvent: { newEventTime: latestEventTime(customer) },
    focus: 0,
    isShare: true,
  }
})
