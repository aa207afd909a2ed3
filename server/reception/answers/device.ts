import type { Me } from '../../account/sessions'
import type { BadgeFacts } from '../badges'
import type { BadgeGroup } from '@/api/device'
import { fetchDeviceDetailApi, fetchDeviceUserConfigApi, fetchManagerTenantDeviceListApi, fetchManagerTenantDeviceNumApi, fetchSaveDeviceUserConfigApi, fetchUpdateDeviceInitStatusApi, fetchUserDeviceListApi } from '@/api/device'
import { projectName, tenantOf } from '../../account/organization'
import { findAssignment, isManager } from '../../account/people'
import { answer, refuse } from '../../core/http'
import { badges, projectConfig } from '../badges'

/** Managers may handle all badges of their projects. Other users may handle only the badges that they wear. */
function mayHandle(me: Me, { estateId, userId }: BadgeFacts): boolean {
  const wearsIt = userId === me.userId && findAssignment(me.post, estateId) !== undefined
  return wearsIt || isManager(me, estateId)
}

const badgeFor = (me: Me, deviceNo: string) => badges.find(badge => badge.deviceNo === deviceNo && mayHandle(me, badge)) ?? refuse('没有使用该工牌的权限')

const toBadge = ({ userId, personalConfig, ...badge }: BadgeFacts) => badge

answer(fetchDeviceUserConfigApi, ({ deviceNo }, me) => ({ projectConfig, personalConfig: badgeFor(me, deviceNo).personalConfig }))

answer(fetchSaveDeviceUserConfigApi, ({ deviceNo, personalConfig }, me) => {
  badgeFor(me, deviceNo).personalConfig = personalConfig
  return null
})

answer(fetchDeviceDetailApi, ({ deviceNo }, me) => ({ ...toBadge(badgeFor(me, deviceNo)), tenantName: tenantOf(me.tenantId)!.name }))

answer(fetchUserDeviceListApi, (_, me) => badges.filter(badge => badge.userId === me.userId && mayHandle(me, badge)).map(toBadge))

answer(fetchUpdateDeviceInitStatusApi, ({ deviceNo, initStatus }, me) => {
  badgeFor(me, deviceNo).initStatus = initStatus
  return null
})

function groupsFor(me: Me): BadgeGroup[] {
  return (me.post?.estates ?? []).flatMap(({ estateId }) => {
    const deviceInfoList = badges.filter(badge => badge.estateId === estateId && mayHandle(me, badge)).map(toBadge)
    return deviceInfoList.length ? { estateId, estateName: projectName(estateId), deviceInfoList } : []
  })
}
answer(fetchManagerTenantDeviceListApi, (_, me) => groupsFor(me))
answer(fetchManagerTenantDeviceNumApi, (_, me) => groupsFor(me).reduce((sum, { deviceInfoList }) => sum + deviceInfoList.length, 0))
