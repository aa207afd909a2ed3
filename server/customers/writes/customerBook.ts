import type { Ask } from '../../core/asUser'
import { customerGroupCount, delGroupDetails, fetchCheckTempConditionsApi, saveCustomerGroup, saveGroupDetails } from '@/api/customer'
import {
  cancelConfigApi,
  clickConfigApi,
  configTempStatusApi,
  editPageConfigApi,
  fetchPageConfigApi,
  fetchPageConfigConfigApi,
  fetchPageConfigGroupSaveApi,
  fetchPageConfigSortApi,
  fetchPageConfigStatusApi,
  fetchPageConfigTopUpDeleteApi,
  fetchPageConfigTopUpSaveApi,
  fetchPageConfigTopUpUpdateApi,
} from '@/api/pageConfig'
import { changes, reads } from '../../core/writes'

const rule = { conditions: [] }
const estateId = '501'
const anyone = { open: 'anyone' } as const
/** One of these requests deletes the shortcut, so each request adds it first. */
async function added(ask: Ask) {
  await ask(fetchPageConfigTopUpSaveApi, { estateId, name: '日报', type: 'PAGE', path: '/b' } as never)
  return (await ask(fetchPageConfigApi, { estateId })).data.pinTopUps.find(({ path }) => path === '/b')!
}
const entrance = async (ask: Ask) => ({ appTopUpId: (await added(ask)).id, estateId })

export default [
  changes(saveCustomerGroup, { pinGroupIds: ['1'], sideGroupIds: [], otherGroupIds: [] }, anyone),
  changes(saveGroupDetails, { id: '', groupName: '刚需两房', rule }, anyone),
  changes(delGroupDetails, async ask => ({ id: (await ask(saveGroupDetails, { id: '', groupName: '本周新客', rule })).data })),
  changes(fetchPageConfigConfigApi, { estateId, pinTopUpIds: [], sideTopUpIds: [], otherTopUpIds: [] }, anyone),
  changes(fetchPageConfigSortApi, { estateId, sort: 2 }, anyone),
  changes(fetchPageConfigTopUpSaveApi, { estateId, name: '客户', type: 'PAGE', path: '/a' } as never, anyone),
  changes(fetchPageConfigGroupSaveApi, { estateId, groupName: '老带新', rule, path: '' }, anyone),
  changes(editPageConfigApi, async ask => ({ ...await entrance(ask), name: '常看' })),
  changes(fetchPageConfigTopUpUpdateApi, async ask => ({ ...await added(ask), name: '老客户' })),
  changes(clickConfigApi, entrance),
  changes(cancelConfigApi, entrance),
  changes(fetchPageConfigTopUpDeleteApi, entrance),
]

export const reading = reads(customerGroupCount, fetchCheckTempConditionsApi, fetchPageConfigStatusApi, configTempStatusApi)
