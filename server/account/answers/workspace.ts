import type { Me } from '../sessions'
import type { Estate } from '@/api/account'
import type { Right } from '@/api/organization'
import { permission } from '@/api/organization'
import {
  appUserNavCfg,
  appUserNavCfgUpdate,
  dict,
  estateList,
  estateSwitchLog,
  estateSwitchLogList,
  getAppList,
  getCurTenant,
  getEstateInfo,
  switchProject,
  tenantAndEstateByUserId,
  tenantAppList,
} from '@/api/saas'
import { answer, answerAnyone, refuse } from '../../core/http'
import { projectName, projectOf, projects, tenantOf } from '../organization'
import { findAssignment, rightsOf, roleOf } from '../people'
import { staffOfTenant } from '../staff'

const worksIn = ({ person }: Me, estateId: string) => person.posts.some(post => findAssignment(post, estateId))

function projectFor(me: Me, estateId: string) {
  const project = projectOf(estateId)
  if (!project || project.tenantId !== me.tenantId || !worksIn(me, estateId))
    refuse('没有进入该项目的权限')
  if (!project.status)
    refuse('项目已禁用')
  return project
}

const matchesSearch = (text: string, searched = '') => text.toLowerCase().includes(searched.trim().toLowerCase())

answer(getCurTenant, (_, { tenantId }) => {
  const tenant = tenantOf(tenantId) ?? refuse('没有租户')
  return {
    ...tenant,
    estateCount: projects.filter(project => project.tenantId === tenantId).length,
    staffCount: staffOfTenant(tenantId).length,
  }
})

const agreements = {
  serve_agreement_app: { title: '服务协议', content: '<h3>服务协议</h3><p>欢迎使用 Sonvera。您在使用录音工牌和本应用前，应告知来访客户录音事宜并取得其同意。</p><p>您应妥善保管账号与验证码，不得转借他人。</p>' },
  privacy_agreement_app: { title: '隐私协议', content: '<h3>隐私协议</h3><p>我们仅为提供接待记录与分析服务处理您和客户的信息，并按照约定期限保存。</p>' },
}
answerAnyone(dict, ({ key }) => JSON.stringify(agreements[key as keyof typeof agreements] ?? refuse('该内容不存在')))

answer(estateList, ({ keyword, all }, me) => projects.filter(({ id, tenantId, status, name, showName }) =>
  tenantId === me.tenantId && (status || all) && worksIn(me, id) && matchesSearch(name + showName, keyword)))

answer(switchProject, ({ projectId }, me) => {
  const { apps, ...project } = projectFor(me, projectId)
  me.session.estateId = project.id
  return project
})

answer(getEstateInfo, ({ estateId }, { post }) => {
  const tenantRole = roleOf(post?.tenantRole)
  const estateRole = roleOf(findAssignment(post, estateId)?.role)
  return { ...tenantRole && { tenantRole }, ...estateRole && { estateRole } }
})

/** Rights that "*" doesn't include, so they are listed by name. */
const extraManagerRights: Right[] = ['@av:condition:sale']
const commonRights: Right[] = ['@av:likeconfig:showwarn']
/** The language model, which one tenant has not bought. */
const modelRightsOf = (tenantId: string): Right[] => tenantId === '302' ? [] : ['@av:nlp:zhipu']
answer(permission, (_, { post, tenantId, estateId }) => {
  const rights = rightsOf([post?.tenantRole, findAssignment(post, estateId)?.role])
  return [...rights, ...rights.includes('*') ? extraManagerRights : [], ...commonRights, ...modelRightsOf(tenantId)]
})

answer(estateSwitchLog, ({ estateId }, { person }) => {
  person.recentEstates = [estateId, ...person.recentEstates.filter(id => id !== estateId)].slice(0, 5)
  return null
})
const toEstateEntry = ({ id, status }: Estate) => ({ estateId: id, estateName: projectName(id), enable: status })

answer(estateSwitchLogList, (_, me) => me.person.recentEstates.filter(id => worksIn(me, id)).map((id) => {
  const project = projectOf(id)!
  return { ...toEstateEntry(project), tenantId: project.tenantId, tenantName: tenantOf(project.tenantId)!.showName }
}))

answer(tenantAndEstateByUserId, (input, { person }) => person.posts.map(({ tenantId, userStatus, estates }) => {
  const tenant = tenantOf(tenantId)!
  const open = userStatus ? estates.map(({ estateId }) => toEstateEntry(projectOf(estateId)!)) : []
  return {
    tenantId,
    tenantName: tenant.showName,
    tenantStatus: tenant.status,
    tenantLogo: tenant.logo,
    estateList: open.filter(({ estateName }) => matchesSearch(estateName, input?.searchKey)),
  }
}).filter(({ estateList }) => !input?.searchKey || estateList.length))

answer(tenantAppList, ({ estateId }, me) => projectFor(me, estateId).apps.map(code => ({ code, name: code })))

answer(getAppList, (_, me) => {
  const userProjects = projects.filter(({ id, tenantId }) => tenantId === me.tenantId && worksIn(me, id))
  return [...new Set(userProjects.flatMap(({ apps }) => apps))].map(code => ({ code, name: code }))
})

answer(appUserNavCfg, (_, { person }) => ({ appSortCfgs: person.bar }))
answer(appUserNavCfgUpdate, ({ appSortCfgs }, { person }) => {
  person.bar = appSortCfgs
  return null
})
