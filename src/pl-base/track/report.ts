import { heartBeat, report } from '@/api/track'
import { system } from '@/kit/device'
import { getNetworkType, send } from '@/kit/network'
import { pageStack } from '@/kit/pages'
import { get } from '@/kit/storage'
import { pageTable } from '@/pageTable'
import { sleep } from '@/utils/pace'
import { isObject, type } from '@/utils/values'
import { masked } from '../utils/log'
import { getCustomFields, libType, trackConfig, validateParams } from './config'
import { uuid } from './eventId'
import { SUPPLEMENT } from './supplement'

export interface ReportInput {
  eventType: string
  /** Only a page view has one: the heartbeat at its end sends the same id. */
  id?: string
  referer?: string
  /** The page where the event happened, if the user may have left it since. */
  page?: { path: string, query: Record<string, string> }
  customTitle?: string
  libMethod?: string
  extendFields?: Record<string, unknown>
  extendProps?: Record<string, unknown>
  project?: string
}

const headers = { isReportRequest: '1' }

/** The names of query parameters that are secret or show who a page is about. */
const PERSONAL = /code|phone|name|search|keyword/i
const pageQuery = (query: Record<string, string>) => JSON.stringify(masked(query, Object.keys(query).filter(key => PERSONAL.test(key))))

/** The title in the page's own navigation bar. */
const shownTitle = (path: string) => document.querySelector(`[data-path="${path}"] header h1`)?.textContent.trim()

function findInputError({ eventType, extendFields = {}, extendProps = {} }: ReportInput): string | undefined {
  const [valid, message] = validateParams(trackConfig())
  if (!valid)
    return message
  if (!isObject(extendFields))
    return '「extendFields」必须是一个对象'
  if (!isObject(extendProps))
    return `「customReport」方法调用失败，自定义上报的属性不可以是一个${type(extendProps)}`
  if (!eventType)
    return '「eventType」必须是一个字符串或缺少该字段'
}

/** Sends one event to the server for usage reports. Secret values in the page's query and in the caller's fields are not sent. */
export async function requestReportLog(input: ReportInput): Promise<object> {
  const refused = findInputError(input)
  if (refused)
    throw `埋点error:${refused}`

  const { eventType, referer, customTitle, libMethod, extendFields, extendProps } = input
  const config = trackConfig()
  const { path = 'unknown', query = {} } = input.page ?? pageStack().at(-1) ?? {}
  const network = await getNetworkType().catch(() => 'unknown')
  const requestId = `${Date.now()}_${config.uniqueId}`
  // The page may still be setting its title.
  await sleep(500)

  const event = {
    id: input.id ?? uuid(),
    request_id: requestId,
    distinct_id: config.uniqueId,
    event: eventType,
    project: input.project ?? config.project,
    type: 'track',
    properties: {
      source_platform: config.sourcePlatform,
      page_title: pageTable[path]?.title || shownTitle(path) || customTitle,
      page_id: path.replace(/^\//, ''),
      page_query: pageQuery(query),
      referer,
      avail_width: system.width,
      avail_height: system.height,
      duration_times: 0,
      manufacturer: system.brand,
      model: system.model,
      os: system.platform,
      os_version: system.romName,
      screen_height: screen.height,
      screen_width: screen.width,
      wifi: network === 'wifi',
      network_type: network,
      device_id: config.uniqueId,
      screen_orientation: 'portrait',
      ...get<object>(SUPPLEMENT),
      ...masked(extendFields) as object,
      ...getCustomFields(config.customFields),
      ...masked(extendProps) as object,
    },
    lib: { lib: libType(), lib_detail: '', lib_method: libMethod || 'AUTO', lib_version: 'v2.0.7' },
  }
  await send({ method: 'POST', url: `${config.serverUrl}${report.path}`, headers, data: { events: [event] } }).catch(() => {
    throw new Error('上报失败')
  })
  return {}
}

/** Reports that a page view has ended. */
export async function requestHeartBeat(viewId: string): Promise<void> {
  await send({ method: 'GET', url: `${trackConfig().serverUrl}${heartBeat.path}`, headers, data: { eventIds: viewId, reportType: 1 } })
}
