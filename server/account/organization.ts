import type { Estate, Tenant } from '@/api/account'
import type { TenantDetail } from '@/api/saas'

type TenantFacts = Omit<TenantDetail, 'estateCount' | 'staffCount'> & Pick<Tenant, 'status'>

export const tenants: TenantFacts[] = [
  { id: '301', name: '禾景置业有限公司', showName: '禾景置业', logo: { url: '/files/logos/hejing.svg' }, status: 1, tenantNo: 'HJ-0301', type: 0, address: '杭州市上城区望江东路332号', contactNumber: '0571-88001200' },
  { id: '302', name: '江岸城建集团', showName: '江岸城建', logo: { url: '/files/logos/jiangan.svg' }, status: 1, tenantNo: 'JA-0302', type: 0, address: '武汉市江岸区沿江大道188号', contactNumber: '027-82006600' },
  { id: '303', name: '云栖商业管理有限公司', showName: '云栖商业管理', logo: { url: '/files/logos/yunqi.svg' }, status: 0, tenantNo: 'YQ-0303', type: 2, address: '杭州市西湖区转塘街道云栖路9号', contactNumber: '0571-87009900' },
]

/** A project offers its applications in this order. */
export const projects: (Estate & { apps: string[] })[] = [
  { id: '501', tenantId: '301', name: '云栖江湾二期', showName: '云栖江湾·二期', status: 1, apps: ['APP_CUSTOMER', 'APP_GP', 'APP_MESSAGE', 'APP_DATA', 'APP_DLN', 'APP_RESOURCES', 'APP_CONTACTS'] },
  { id: '502', tenantId: '301', name: '禾景天境', showName: '', status: 1, apps: ['APP_CUSTOMER', 'APP_GP', 'APP_MESSAGE', 'APP_CONTACTS', 'APP_DLN'] },
  { id: '503', tenantId: '301', name: '云栖江湾一期', showName: '云栖江湾·一期', status: 0, apps: ['APP_CUSTOMER'] },
  { id: '504', tenantId: '302', name: '江岸壹号', showName: '江岸壹号院', status: 1, apps: ['APP_MESSAGE', 'APP_GP', 'APP_CUSTOMER', 'APP_DATA', 'APP_CONTACTS', 'APP_DLN'] },
]

export interface Team { id: string, name: string, estateId: string }

export const teams: Team[] = [
  { id: '701', name: '销售一组', estateId: '501' },
  { id: '702', name: '销售二组', estateId: '501' },
  { id: '703', name: '渠道组', estateId: '504' },
  { id: '704', name: '天境销售组', estateId: '502' },
]

export const tenantOf = (id: string) => tenants.find(tenant => tenant.id === id)
export const projectOf = (id: string) => projects.find(project => project.id === id)

/** The project's name as users see it. */
export function projectName(id: string): string {
  const { name, showName } = projectOf(id)!
  return showName || name
}
