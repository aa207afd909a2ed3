import type { Me } from '../../account/sessions'
import type { Reception } from '../receptions'
import type { DeskOperation, SaleCard } from '@/api/console'
import {
  consultantStatus,
  fetchManagerLogApi,
  fetchRemindCloseApi,
  fetchRemindOpenApi,
  fetchRemindReconnectApi,
  managerAuth,
  managerEnd,
  managerLastVisitTime,
  managerStart,
  receptionInfo,
} from '@/api/console'
import { fetchAudioFailApi } from '@/api/visitManager'
import { DAY, fromDate, startOfDay, toTime } from '@/utils/date'
import { consultantsIn, isManager, isReceptionist, personOf } from '../../account/people'
import { groupBy } from '../../analytics/figures'
import { card, openButton, rows } from '../../chat/cards'
import { notify } from '../../chat/notify'
import { answer, refuse } from '../../core/http'
import { formatTimestamp } from '../../core/texts'
import { badgeWornBy } from '../badges'
import { initialOf } from '../initials'
import { beginReception, currentReceptionOf, pastReceptionsOf, receptionOf, receptions, runningReceptionOf, sendBadgeCommand } from '../receptions'
import { endReception, sendStoredRecordings } from '../waiting'

/** The front desk and managers may start and end receptions for all consultants of the project. */
const mayManageReceptions = (me: Me) => isReceptionist(me) || isManager(me)
const checkDeskAccess = (me: Me) => mayManageReceptions(me) || refuse('当前角色不是咨客员')

/** Finds a consultant of the project. Other users than the front desk and managers may only start and end their own receptions. */
function consultantFor(me: Me, saleId: string) {
  const worksHere = consultantsIn(me.estateId).some(({ id }) => id === saleId)
  return worksHere && (mayManageReceptions(me) || saleId === me.userId) ? { userId: saleId, estateId: me.estateId } : refuse('没有管理该销售顾问的权限')
}

function saleCard(userId: string, estateId: string): SaleCard {
  const { name: saleName, avatar: saleAvatar } = personOf(userId)!
  const { provider, recordUploadPattern, onlineStatus } = badgeWornBy({ userId, estateId }) ?? {}
  const { id = '', status = 2, startTime } = currentReceptionOf({ userId, estateId }) ?? {}
  return {
    id,
    saleId: userId,
    saleName,
    saleAvatar,
    status,
    startVisitTime: startTime ? formatTimestamp(startTime) : undefined,
    provider,
    recordUploadPattern,
    online: onlineStatus === 1,
  }
}

answer(managerAuth, (_, me) => ({ isOpen: true, roles: mayManageReceptions(me) ? ['counselor'] : [], canVisit: true }))

answer(consultantStatus, (_, me) => {
  checkDeskAccess(me)
  const cards = consultantsIn(me.estateId).map(({ id }) => saleCard(id, me.estateId))
  return {
    receptionList: cards.filter(({ status }) => status > 2),
    inReception: cards.filter(({ status }) => status === 1),
    free: Object.fromEntries(groupBy(cards.filter(({ status }) => status === 2), ({ saleName }) => initialOf(saleName))),
  }
})

function receptionFor(me: Me, id: string): Reception {
  const reception = receptionOf(id) ?? refuse('该接待不存在')
  consultantFor(me, reception.userId)
  return reception.estateId === me.estateId ? reception : refuse('该接待不存在')
}

answer(receptionInfo, ({ id }, me) => {
  const { userId, estateId } = receptionFor(me, id)
  return saleCard(userId, estateId)
})

answer(managerLastVisitTime, ({ saleId }, me) => {
  const last = Math.max(0, ...pastReceptionsOf(consultantFor(me, saleId)).map(({ endTime }) => endTime ?? 0))
  return last ? formatTimestamp(last) : ''
})

answer(managerStart, async ({ saleId, startVisitTime = '' }, me) => {
  const consultant = consultantFor(me, saleId)
  if (runningReceptionOf(consultant))
    refuse('当前正在接待中')
  const failedStart = currentReceptionOf(consultant)
  // On a second try, the app sends the start time of the first try again, but the reception only begins now.
  const reception = beginReception(consultant, failedStart ? Date.now() : Math.min(toTime(startVisitTime) || Date.now(), Date.now()))
  reception.byDesk = true
  if (!await sendBadgeCommand(reception, 'start', failedStart?.isRepeated))
    refuse('工牌开启录音失败')
  return null
})

/** The app sends the end time in both fields. The start is already known, so only `endVisitTime` is read. */
answer(managerEnd, async ({ id, saleId, endVisitTime = '' }, me) => {
  const reception = runningReceptionOf(consultantFor(me, saleId)) ?? refuse('当前没有进行中的接待')
  if (id && id !== reception.id)
    refuse('该接待已结束')
  if (!await sendBadgeCommand(reception, 'end', reception.isRepeated))
    refuse('工牌结束录音失败')
  endReception(reception, Math.min(toTime(endVisitTime) || Date.now(), Date.now()))
  reception.byDesk = true
  return null
})

answer(fetchAudioFailApi, ({ virtuallyId }, me) => {
  receptionFor(me, virtuallyId).isRepeated = true
  return null
})

function toDeskOperation({ id, userId, startTime, endTime }: Reception): DeskOperation {
  const { name: saleName, avatar: saleAvatar } = personOf(userId)!
  return {
    id,
    startVisitTime: formatTimestamp(startTime),
    endVisitTime: endTime ? formatTimestamp(endTime) : undefined,
    saleName,
    saleAvatar,
  }
}

/** The receptions of the last seven days that the front desk has started or ended. */
answer(fetchManagerLogApi, (_, me) => {
  checkDeskAccess(me)
  const weekAgo = startOfDay() - 6 * DAY
  const deskReceptions = receptions.filter(({ byDesk, estateId, startTime }) => byDesk && estateId === me.estateId && startTime > weekAgo)
  const days = groupBy(deskReceptions.sort((a, b) => b.startTime - a.startTime), ({ startTime }) => fromDate(startTime, 'yyyy-MM-dd'))
  return { logs: [...days].map(([time, log]) => ({ time, log: log.map(toDeskOperation) })) }
})

const reminders = [
  [fetchRemindOpenApi, '请手动开始录音', '工牌未能开启录音'],
  [fetchRemindCloseApi, '请手动结束录音', '工牌未能结束录音'],
  [fetchRemindReconnectApi, '请重新连接工牌', '工牌已离线'],
] as const

for (const [reminder, title, why] of reminders) {
  answer(reminder, ({ userId }, me) => {
    const { estateId } = consultantFor(me, userId)
    const badge = badgeWornBy({ userId, estateId })
    const message = card(1, title, rows({ 提醒人: me.person.name, 设备编号: badge?.deviceNo ?? '', 说明: why }), [openButton('查看工牌', '/plapp-aicard/aiCard/cardList')], estateId)
    notify([{ id: userId }], message)
    // In the demo, the consultant reconnects the badge as soon as the reminder arrives.
    if (badge && reminder === fetchRemindReconnectApi) {
      badge.onlineStatus = 1
      sendStoredRecordings(badge)
    }
    return null
  })
}
