import type { Role, UserRecord } from '@/api/account'
import type { HeldRight } from '@/api/organization'
import { projects } from './organization'

const roleNames = {
  supperAdmin: '超级管理员',
  weakAdmin: '租户管理员',
  adminOther: '其他管理员',
  market: '营销负责人',
  plan: '策划',
  salerAdmin: '销售管理',
  projectMgr: '项目经理',
  consultant: '置业顾问',
  counselor: '咨客',
} as const

export type RoleCode = keyof typeof roleNames

const managerRoles: RoleCode[] = ['supperAdmin', 'weakAdmin', 'adminOther', 'market', 'plan', 'salerAdmin', 'projectMgr']
const isManagerRole = (role?: RoleCode) => role !== undefined && managerRoles.includes(role)

export interface ProjectAssignment { estateId: string, role: RoleCode, teamId?: string }

/** A person's job in a tenant, and in some of the tenant's projects. */
export interface Post {
  tenantId: string
  tenantRole?: RoleCode
  /** 0: disabled in this tenant. */
  userStatus: number
  estates: ProjectAssignment[]
}

export interface Person extends UserRecord {
  password: string
  posts: Post[]
  /** The applications that the user has put on the tab bar. */
  bar: { code: string, sort: number }[]
  /** Projects entered lately, the newest first. */
  recentEstates: string[]
}

/** Demo accounts sign in with these. */
export const DEMO_CODE = '123456'
export const DEMO_PASSWORD = 'Sonvera2026'

function postAt(tenantId: string, estates: ProjectAssignment[], tenantRole?: RoleCode, userStatus = 1): Post {
  return { tenantId, tenantRole, userStatus, estates }
}
const asConsultant = (estateId: string, teamId?: string) => ({ estateId, role: 'consultant' as const, teamId })

function createPerson(id: string, name: string, phone: string, face: string, gender: number, posts: Post[]): Person {
  const avatar = face ? { id: `face-${id}`, url: `/files/faces/${face}.svg` } : undefined
  const workYears = String(2 + Number(id) % 9)
  return { id, name, phone, gender, avatar, workYears, password: DEMO_PASSWORD, posts, bar: [], recentEstates: [] }
}

const man = 1
const woman = 2
const inEveryProject = projects
  .filter(({ tenantId }) => tenantId === '301')
  .map(({ id }) => ({ estateId: id, role: 'supperAdmin' as const }))

export const people: Person[] = [
  createPerson('101', '陈婉清', '13600002085', 'bob', woman, [postAt('301', [asConsultant('501', '701'), asConsultant('502', '704')]), postAt('302', [asConsultant('504', '703')])]),
  createPerson('102', '周启航', '13600002102', 'suit', man, [postAt('301', [asConsultant('501', '701')])]),
  createPerson('103', '许静宜', '13600002103', 'long', woman, [postAt('301', [asConsultant('501', '701')])]),
  createPerson('104', '周启明', '13600002104', 'short', man, [postAt('301', [{ estateId: '501', role: 'projectMgr' }, { estateId: '502', role: 'projectMgr' }])]),
  createPerson('105', '沈立', '13600002105', 'glasses', man, [postAt('301', [asConsultant('501', '702')])]),
  createPerson('106', '罗小曼', '13600002106', 'bun', woman, [postAt('301', [asConsultant('501', '702')])]),
  createPerson('107', '韩立新', '13600002107', '', man, [postAt('301', [asConsultant('501', '702'), asConsultant('502', '704')]), postAt('302', [asConsultant('504', '703')]), postAt('303', [])]),
  createPerson('108', '方敏', '13600002108', 'lady', woman, [postAt('301', [{ estateId: '501', role: 'salerAdmin' }])]),
  createPerson('109', '顾文博', '13600002109', 'grey', man, [postAt('301', inEveryProject, 'supperAdmin')]),
  createPerson('110', '欧阳若兰', '13600002110', '', woman, [postAt('301', [{ estateId: '501', role: 'plan' }])]),
  createPerson('111', '江涛', '13600002111', 'suit', man, [postAt('302', [asConsultant('504', '703')])]),
  createPerson('112', '林晚', '13600002112', 'lady', woman, [postAt('302', [{ estateId: '504', role: 'projectMgr' }])]),

  // The app refuses these four. The reasons are, in this order: no tenant, disabled in the tenant, disabled tenant, no project.
  createPerson('191', '高予安', '13600002191', '', man, []),
  createPerson('192', '孟嘉言', '13600002192', '', man, [postAt('301', [asConsultant('501')], undefined, 0)]),
  createPerson('193', '蒋文澜', '13600002193', '', man, [postAt('303', [])]),
  createPerson('194', '程知远', '13600002194', '', man, [postAt('301', [])]),

  createPerson('113', '贺一鸣', '13600002113', 'glasses', man, [postAt('301', [asConsultant('501', '702')], undefined, 0)]),
  { ...createPerson('114', '苏晓棠', '13600002114', 'bun', woman, [postAt('301', [{ estateId: '501', role: 'counselor' }])]), bar: [{ code: 'APP_GP', sort: 1 }, { code: 'APP_MESSAGE', sort: 2 }] },
]

/** The part of a person's record that is sent to the app. */
export const userRecord = ({ posts, password, bar, recentEstates, ...user }: Person): UserRecord => user

export const personOf = (id: string) => people.find(person => person.id === id)
export const personByPhone = (phone: string) => people.find(person => person.phone === phone)
export function roleOf(roleCode?: RoleCode): Role | undefined {
  return roleCode && { roleCode, roleName: roleNames[roleCode], isOperator: isManagerRole(roleCode) }
}

// ── Rights ──────────────────────────────────────────────────────────────────

/** The rights of consultants, and of clerks at the reception desk. */
const rights: Partial<Record<RoleCode, HeldRight[]>> = {
  consultant: ['app:av:record', 'app:av:audio', 'app:av:audio:share', 'app:av:audio:ai', 'app:av:cus', 'app:av:visit:list', 'app:av:visit:create', 'app:av:visit:start', 'app:av:visit:start-echo', 'app:av:modelessay:study', '@app:av:op:rhetoric', 'app:cus:pellow', 'app:pk:list'],
  counselor: ['app:av:console', 'app:av:visit:create'],
}

const managerRights: HeldRight[] = ['*', '@app:av:op:rhetoric', '@av:likeconfig:showwarn']

export function rightsOf(roles: (RoleCode | undefined)[]): HeldRight[] {
  const definedRoles = roles.filter(role => role !== undefined)
  return definedRoles.some(isManagerRole) ? managerRights : [...new Set(definedRoles.flatMap(role => rights[role] ?? []))]
}

/** A person's assignment to a project. People who are disabled in the tenant, or have left it, have no assignment. */
export function findAssignment(post: Post | undefined, estateId: string): ProjectAssignment | undefined {
  return post?.userStatus ? post.estates.find(estate => estate.estateId === estateId) : undefined
}

/** Users manage a project by their role in that project, or by their role in the whole company. */
function manages(post: Post | undefined, estateId: string): boolean {
  const assignment = findAssignment(post, estateId)
  return Boolean(assignment) && [assignment!.role, post!.tenantRole].some(isManagerRole)
}

/** Whether the user manages the project `projectId`, by default the current one. */
export const isManager = ({ post, estateId }: { post?: Post, estateId: string }, projectId = estateId) => manages(post, projectId)

/** The reception desk starts and ends receptions for the consultants. */
export const isReceptionist = ({ post, estateId }: { post?: Post, estateId: string }) => findAssignment(post, estateId)?.role === 'counselor'

// The people who work in a project now. `allConsultantsOf` also lists those who have left.
export const staffIn = (estateId: string) => people.filter(({ posts }) => posts.some(post => findAssignment(post, estateId)))
export const consultantsIn = (estateId: string) => people.filter(({ posts }) => posts.some(post => findAssignment(post, estateId)?.role === 'consultant'))
export const managersOf = (estateId: string) => people.filter(({ posts }) => posts.some(post => manages(post, estateId)))

/** The administrators of a company; if it has none, the managers of its projects. */
export function adminsOf(tenantId: string): Person[] {
  const postsIn = ({ posts }: Person) => posts.filter(post => post.tenantId === tenantId && post.userStatus)
  const admins = people.filter(person => postsIn(person).some(({ tenantRole }) => isManagerRole(tenantRole)))
  const managesProject = ({ estates }: Post) => estates.some(({ role }) => isManagerRole(role))
  return admins.length ? admins : people.filter(person => postsIn(person).some(managesProject))
}
