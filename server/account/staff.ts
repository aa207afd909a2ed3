import type { UserRecord } from '@/api/account'
import { tenantOf } from './organization'
import { personOf } from './people'

export interface Department {
  id: string
  tenantId: string
  /** Absent for the top department, which is the company itself. */
  parentId?: string
  name: string
  staff: string[]
}

/** A department: its depth in the tree, its name, the ids of its staff in `people`, and the names of other women and men who work there. */
type Row = [depth: number, name: string, known: string, women?: string, men?: string]

const outlines: Record<string, Row[]> = {
  301: [
    [1, '总经理办公室', '109', '许晴川', '梁振邦 叶怀瑾'],
    [1, '营销中心', '104'],
    [2, '云栖江湾销售一组', '101 102 103', '温以宁 贺知微', '邵子轩 傅云舟'],
    [2, '云栖江湾销售二组', '105 106 107', '宋嘉怡 古丽娜尔·阿不都热合曼', '陶景行 严书远'],
    [2, '禾景天境销售组', '', '姜晚晴 乔安然 简宁', '顾北辰 程砚秋'],
    [2, '渠道拓展组', '', '黎思语', '秦牧野 邱泽宇 阮文山'],
    [2, '销售支持组', '108 114', '戴雨桐', '彭家豪'],
    [1, '策划部', '110', '', '薛之远'],
    [2, '活动策划组', '', '夏知秋 蒋若溪', '龚一鸣'],
    [2, '新媒体内容运营与线上渠道联合推广项目组', '', '殷可心 康乐瑶', '史浩然'],
    [1, '客户服务部', '', '钟静姝'],
    [2, '签约组', '', '孟晓楠 卢佳宁', '白景明'],
    [2, '交付组', '', '金素妍', '魏长青 段振华 石磊'],
    [1, '财务部', '', '万文慧 侯雪莹 尹丹', '雷鸣 常建平'],
    [1, '人力行政部', '', '章悦 莫小棠 范思琪', '汤国栋'],
    [1, '信息技术部', '', '樊静', '易凡 左天佑 凌志远'],
    [1, '云栖江湾三期筹备组', ''],
  ],
  302: [
    [1, '江岸壹号项目部', '112'],
    [2, '渠道组', '101 111', '卓文君', '管一舟'],
    [1, '综合管理部', '', '霍思敏', '尚志强'],
  ],
}

const faces = { man: ['short', 'suit', '', 'glasses', 'grey'], woman: ['long', 'lady', 'bun', '', 'bob'] }
const staffWithoutLogin = new Map<string, UserRecord>()

function addColleague(name: string, kind: keyof typeof faces): string {
  const nth = staffWithoutLogin.size
  const id = String(201 + nth)
  const face = faces[kind][nth % faces[kind].length]
  staffWithoutLogin.set(id, {
    id,
    name,
    phone: String(13800004201 + nth * 37),
    gender: kind === 'man' ? 1 : 2,
    avatar: face ? { url: `/files/faces/${face}.svg` } : undefined,
  })
  return id
}

const words = (text = '') => text.split(' ').filter(Boolean)

const departments: Department[] = []
for (const [tenantId, rows] of Object.entries(outlines)) {
  const lastAt: string[] = []
  for (const [depth, name, userIds, women, men] of [[0, tenantOf(tenantId)!.name, ''] as Row, ...rows]) {
    const id = lastAt[depth] = String(1001 + departments.length)
    const staff = [...words(userIds), ...words(women).map(name => addColleague(name, 'woman')), ...words(men).map(name => addColleague(name, 'man'))]
    departments.push({ id, tenantId, parentId: lastAt[depth - 1], name, staff })
  }
}

export const departmentsOf = (tenantId: string) => departments.filter(department => department.tenantId === tenantId)
export const staffOfTenant = (tenantId: string) => departmentsOf(tenantId).flatMap(({ staff }) => staff)

/** Called when users delete their account: they also leave the contacts. */
export function removeFromStaff(id: string): void {
  for (const department of departments)
    department.staff = department.staff.filter(other => other !== id)
}

/** Finds a person who works in one of the companies, with or without a login here. */
export const colleagueOf = (id: string): UserRecord | undefined => personOf(id) ?? staffWithoutLogin.get(id)
