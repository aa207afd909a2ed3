import type { PortraitCard } from './cards'
import type { Selection } from './EditPopSel.vue'
import type { Condition } from '@/utils/conditions'
import type { PortraitRecord } from '@/work/customerBook/openPortrait'
import { getLumenStorage, setLumenStorage } from '@/pl-base/utils/analytics'
import { redirectTab } from '@/pl-base/utils/tools'
import { describeOptions, isPeriod, OTHER } from '@/utils/conditions'
import { copyFilterTo, getTemporaryGroupInfoKeys, setHistPageList, setTemporaryGroupInfo } from '@/work/customerBook/filterHistory'

/** A condition for those customers of the portrait who gave the chosen answers. */
export function toFilter({ fieldCode, fieldName, fieldFormat, slices = [] }: PortraitCard, { codes, otherContent }: Selection): Condition {
  return {
    ...{ fieldCode, filedCode: fieldCode, fieldName, filed: fieldName, fieldFormat },
    narrows: true,
    values: codes.filter(code => code !== OTHER),
    ...codes.includes(OTHER) && { supportOther: true, otherContent },
    descVal: describeOptions(codes, slices.map(({ code, name }) => ({ value: code!, name })), otherContent),
  }
}

/** Narrows the customers of the portrait to those that the user has chosen. */
function filterBy({ groupId, tempCondition, actionInfo }: PortraitRecord, conditions: Condition[], choice: Condition): void {
  // Another page may have ended the filter meanwhile.
  if (!getTemporaryGroupInfoKeys().length)
    setHistPageList({ groupId, tempCondition, actionInfo })
  setTemporaryGroupInfo({ tempCondition: { conditions: [...conditions.filter(isPeriod), choice] } })
}

export async function openBook(...chosen: Parameters<typeof filterBy>): Promise<void> {
  copyFilterTo('book', () => filterBy(...chosen))
  await redirectTab('/plapp-customer/customer/index?isp=true')
}

export async function openBoard(period: { id: string, days: string[] }, ...chosen: Parameters<typeof filterBy>): Promise<void> {
  copyFilterTo('figures', () => filterBy(...chosen))
  setLumenStorage({
    ptabIndex: period.id,
    pdate: period.days,
    tabIndex: getLumenStorage()?.tabIndex ?? '',
    time: Date.now(),
  })
  await redirectTab('/plapp-lumen/index')
}
