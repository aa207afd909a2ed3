import { service } from './endpoint'
import { services } from './services'

export interface BadgeModel {
  /** "ftr": the maker's own badges. */
  provider: 'ftr' | 'minglue' | 'dudu' | 'rcrai'
  /** "SIMULTANEITY": uploads while it records. */
  recordUploadPattern: 'SIMULTANEITY' | 'NOTHING'
  deviceCategoryCode: string
}

export interface Badge extends BadgeModel {
  /** Phones find the badge by this name over Bluetooth. */
  deviceNo: string
  deviceCategoryName: string
  estateId: string
  /** 1: online over Wi-Fi. */
  onlineStatus: number
  /** Battery in percent. */
  electricity: number
  /** 1: the badge has been set up. */
  initStatus: number
}

export interface BadgeGroup { estateId: string, estateName: string, deviceInfoList: Badge[] }

/** Each a JSON text of `wifiList`, a list of networks with `name` and `password`. */
export interface BadgeNetworks { projectConfig: string, personalConfig: string }

const saas = service(services.SAAS)
const voice = service(services.DEFAULT)

export const fetchDeviceUserConfigApi = saas.get<{ deviceNo: string, estateId: string }, BadgeNetworks>('/device/user-config')
export const fetchSaveDeviceUserConfigApi = saas.post<{ deviceNo: string, estateId: string, personalConfig: string }, null>('/device/user-config')
export const fetchDeviceDetailApi = saas.get<{ deviceNo: string }, Badge & { tenantName: string }>('/device/detail/{deviceNo}')
export const fetchUserDeviceListApi = saas.get<object | undefined, Badge[]>('/device/list-by-user')
export const fetchUpdateDeviceInitStatusApi = saas.post<{ deviceNo: string, initStatus: number }, null>('/device/init-status')
/** The badges that the user may handle, by project. */
export const fetchManagerTenantDeviceListApi = voice.get<undefined, BadgeGroup[]>('/app/visit/manager/tenant/device/list')
/** The number of these badges. */
export const fetchManagerTenantDeviceNumApi = voice.get<undefined, number>('/app/visit/manager/tenant/device/num')
