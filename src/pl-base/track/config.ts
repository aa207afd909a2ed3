import { system } from '@/kit/device'
import { get } from '@/kit/storage'
import { isArray, isFunction, isObject, isString } from '@/utils/values'
import { appConfig } from '../config'
import { manifest } from '../manifest'
import { compoundMacId } from '../utils/tools'

/** A field of every event: a fixed value, or the value that is stored under `key`. */
export interface CustomField { value?: unknown, key?: string }

export interface TrackConfig {
  uniqueId: string
  project: string
  serverUrl: string
  sourcePlatform: string
  customFields: Record<string, CustomField>
}

export function trackConfig(): TrackConfig {
  return {
    project: 'product',
    serverUrl: appConfig.track || location.origin,
    sourcePlatform: appConfig.sourcePlatform,
    uniqueId: compoundMacId(),
    customFields: {
      app_version: { value: manifest.versionName },
      app_package_version: { value: String(manifest.versionCode) },
      env: { value: appConfig.pellow || location.origin },
      port: { value: 'app' },
      renter_id: { value: '' },
      renter_name: { value: '' },
    },
  }
}

/** Whether events can be sent with these values, and if not, why. */
export type Validation = [passed: boolean, message: string]
const passed: Validation = [true, '']
const missing = (keys: string[]): Validation => keys.length ? [false, `缺少必要参数${keys.join(',')}`] : passed

/** Every field must have a value. */
export function validateKeyword(record: object): Validation {
  const empty = Object.entries(record).filter(([, value]) => !value)
  return missing(empty.map(([key]) => key))
}

/** Every key must exist, even if its value is empty. */
export function validateKeywords(record: unknown, keys: unknown): Validation {
  if (!isObject(record))
    return [false, '第一个参数应该是一个对象']
  if (!isArray(keys))
    return [false, '第二个参数应该是一个数组']
  return missing((keys as string[]).filter(key => !Object.hasOwn(record as object, key)))
}

export function validateParams({ uniqueId, project, serverUrl, sourcePlatform, customFields }: TrackConfig): Validation {
  const needed = validateKeyword({ uniqueId, project, serverUrl, sourcePlatform })
  if (!needed[0])
    return needed
  if (!isObject(customFields))
    return [false, '「customFields」必须是对象']
  const wrong = Object.entries({ uniqueId, project, sourcePlatform, serverUrl }).find(([, value]) => !isString(value))
  return wrong ? [false, `「${wrong[0]}」必须是字符串`] : passed
}

const isField = (value: unknown) => !isFunction(value) && !isArray(value)

export function getCustomFields(fields: Record<string, CustomField>): Record<string, unknown> {
  const read: Record<string, unknown> = {}
  for (const [name, { value, key }] of Object.entries(fields)) {
    const stored = key && (get(key) ?? '')
    if (value && isField(value))
      read[name] = value
    else if (isObject(stored))
      Object.assign(read, stored)
    else if (key && isField(stored))
      read[name] = stored
  }
  return read
}

/** The kind of app, for the field `lib` of every event. */
export function formatLibType(platform: string, osName: string): string {
  if (platform === 'app' && ['ios', 'android'].includes(osName.toLowerCase()))
    return osName.toUpperCase()
  if (['web', 'h5'].includes(platform))
    return 'WEB'
  return platform.startsWith('mini-') ? 'MINI_PROGRAM' : 'APP'
}

export const libType = () => formatLibType(system.platform === 'web' ? 'web' : 'app', system.platform)
