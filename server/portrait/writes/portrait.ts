import type { Ask } from '../../core/asUser'
import { saveCardConfig } from '@/api/customer'
import {
  fetchConsultantWithoutAuthApi,
  fetchGraphApi,
  fetchGraphExportApi,
  fetchGraphListApi,
  fetchGraphOther,
  fetchGroupConditionsWithoutAuthApi,
  getGroupSortApiNew,
  getGroupSortFirst,
  graphCommonlyUsed,
  graphIntellijClass,
  setUnknownCache,
  updateGroupSortApi,
  updateSortShowApi,
} from '@/api/portrait'
import { changes, reads } from '../../core/writes'

const anyone = { open: 'anyone' } as const
const card = async (ask: Ask) => (await ask(getGroupSortApiNew))[0]!.id

export default [
  changes(saveCardConfig, { cards: [] }, anyone),
  changes(setUnknownCache, { status: 1 }, anyone),
  changes(getGroupSortFirst, { key: '' }, anyone),
  changes(updateGroupSortApi, { customGroupId: '', fieldSorts: [] }, anyone),
  changes(updateSortShowApi, async ask => ({ id: await card(ask), hasShow: false }), anyone),
  changes(graphCommonlyUsed, async ask => ({ id: await card(ask), commonlyUsed: true as const }), anyone),
]

export const reading = reads(
  fetchGraphListApi,
  fetchGraphApi,
  fetchGraphExportApi,
  graphIntellijClass,
  fetchGraphOther,
  fetchGroupConditionsWithoutAuthApi,
  fetchConsultantWithoutAuthApi,
)
