import type { Estate, Picture, RoleInfo } from './account'
import { service } from './endpoint'
import { services } from './services'

export interface TenantDetail {
  id: string
  name: string
  showName: string
  logo?: Picture
  tenantNo: string
  /** 0 developer, 1 brokerage, 2 agency. */
  type: number
  address: string
  contactNumber: string
  estateCount: number
  staffCount: number
}

export interface TenantEstates {
  tenantId: string
  tenantName: string
  tenantStatus: number
  tenantLogo?: Picture
  estateList: TenantEstate[]
}

export interface TenantEstate {
  estateId: string
  estateName: string
  /** 1: the user may work in it. */
  enable: number
}

/** A project under the tenant that it belongs to. */
export interface PlacedEstate extends TenantEstate { tenantId: string, tenantName: string }

/** An application that a project offers; its code leads to a menu. */
export interface AppEntry { code: string, name: string }
/** An application on the user's tab bar, and its position. */
export interface AppSort { code: string, sort: number }

/** The values of `productId`, which selects the projects that offer a product. */
export const productIdMap = { all: '', dizev: '12', card: '5', flow: '14' } as const

const { get, post, whole } = service(services.SAAS)

/** The app waits for these when it starts. They fail after 10 seconds, not after the usual minute, so that the user can try again. */
const brief = { timeout: 10000 }

export const getCurTenant = get<undefined, TenantDetail>('/v2/tenant/current')
/** A JSON text of `title` and `content`. */
export const dict = get<{ key: 'serve_agreement_app' | 'privacy_agreement_app' }, string>('/v2/dict/{key}', { pathValuesOnce: true, token: false })
export const estateList = get<{ productId?: string, all?: boolean, keyword?: string }, Estate[]>('/v2/tenant/licensed-estates')
export const switchProject = service('').whole.post<{ projectId: string, appId?: string }, Estate>('/session/switch-project', { anywhere: true })
export const estateSwitchLog = post<{ estateId: string }, null>('/app-estate-switch-log')
export const estateSwitchLogList = get<undefined, PlacedEstate[]>('/app-estate-switch-log/list')
export const getEstateInfo = whole.get<{ estateId: string }, RoleInfo>('/v2/user/estate/info', brief)
/** The applications of all projects in which the user works. */
export const getAppList = get<undefined, AppEntry[]>('/v2/tenant/appList')
export const tenantAndEstateByUserId = whole.get<{ searchKey?: string } | undefined, TenantEstates[]>('/v2/estate/tenant-and-estate/by-user-id', { ...brief, anywhere: true })
export const tenantAppList = get<{ estateId: string }, AppEntry[]>('/v3/tenant/app/{estateId}/appList')
export const appUserNavCfg = whole.get<undefined, { appSortCfgs: AppSort[] }>('/app-user-nav-cfg', brief)
export const appUserNavCfgUpdate = post<{ appSortCfgs: AppSort[] }, null>('/app-user-nav-cfg')
