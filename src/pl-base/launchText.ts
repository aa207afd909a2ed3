import type { NoticeTarget } from './links/noticeTarget'
import { succeeded } from '@/api/endpoint'
import { customerAudios, fetchBIdToTavoIdApi } from '@/api/link'
import { splitAddress } from '@/kit/query'
import { isRecord } from '@/utils/types'
import { openWhenSignedIn, readTarget } from './links/notice'
import { getToken } from './utils/storage'

const FROM_SHORTCUT = '{"startFromLauncher":"shortcut"}'

/** The pages that links from other apps can open, by the word after "://". */
const pagePath: Record<string, string> = {
  ftrCustomerDetail: '/plapp-customer/detail/index',
  ftrRecordDetail: '/plapp-aicard/resouce/detail',
  ftrCustomerList: '/plapp-customer/customer/index',
}

/** If the app was already running, the target opens only when the user is signed in. If the link has started the app, it also opens after the login. */
async function follow(target: NoticeTarget, running: boolean): Promise<void> {
  if (!running || getToken())
    await openWhenSignedIn(target, false)
}

/** Opens the page that a link or another app asks for. The text is a link, or a notice as JSON, and can do nothing but open pages. */
export async function followLaunchText(text: string, running: boolean): Promise<void> {
  if (text === FROM_SHORTCUT)
    return
  const handed = parse(text)
  if (!handed)
    return followLink(text, running)
  const { sourceCustomerType, ...target } = handed
  await follow(readTarget(target), running)
  if (!sourceCustomerType)
    await followLink(text, running)
}

function parse(text: string): Record<string, unknown> | undefined {
  try {
    const value: unknown = JSON.parse(text)
    return isRecord(value) ? value : undefined
  }
  catch {}
}

async function followLink(text: string, running: boolean): Promise<void> {
  const { path, query } = splitAddress(text)
  if (text.includes('cusDetail'))
    await followCustomer(query, running)
  else if (text.includes('third'))
    await followOutside(path.split('://')[1] ?? '', query.oppId ?? '')
}

async function tavoIdOf(bId: string): Promise<string> {
  const reply = await fetchBIdToTavoIdApi({ bId, trace: 'third' })
  return succeeded(reply) ? reply.data : ''
}

async function followCustomer({ type, estateId, tenantId, phone, oppId, isBack }: Record<string, string>, running: boolean): Promise<void> {
  if (type !== 'cusDetail' || !estateId || !tenantId || !phone || !oppId)
    return
  const id = await tavoIdOf(oppId)
  if (id)
    await follow({ url: pagePath.ftrCustomerDetail!, estateId, tenantId, checkLocalPhone: phone, p: { id, ...!isBack && { type: 'third' } } }, running)
}

/** How to find the id that a link's page needs, by the kind of link. If no id is found, no page opens. */
const findId: Record<string, (oppId: string) => Promise<string>> = {
  ftrCustomerDetail: tavoIdOf,
  ftrRecordDetail: async (thirdCustomerId) => {
    const reply = await customerAudios({ thirdCustomerId, trace: 'third' })
    return succeeded(reply) ? reply.data?.audioIds?.join(',') ?? '' : ''
  },
}

async function followOutside(host: string, oppId: string): Promise<void> {
  if (!Object.hasOwn(pagePath, host))
    return
  const find = oppId && findId[host]
  const id = find ? await find(oppId) : ''
  if (!find || id)
    await openWhenSignedIn({ url: pagePath[host]!, p: { id } }, false)
}
