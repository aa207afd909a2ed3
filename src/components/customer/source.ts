import type { InjectionKey } from 'vue'
import { inject, provide } from 'vue'
import { focusList, pointList, riskList, sellingPointReach, sellingPointReachRecord, visitScoreCardInfo, visitScoreFindConfig } from '@/api/customerCards'

const memberReads = { focusList, pointList, riskList, sellingPointReach, sellingPointReachRecord, visitScoreCardInfo, visitScoreFindConfig }
type Reads = typeof memberReads

/** What the cards of a customer need. Each page that shows such cards provides it. */
export interface CustomerSource {
  /** The requests that load the cards. The page of a shared link uses other requests, which need no login. */
  read: { [Name in keyof Reads]: (...input: Parameters<Reads[Name]>) => ReturnType<Reads[Name]> }
  /** Whether the user may change the customer. If not, `gate` also informs the user. Without it, the cards are read-only. */
  gate?: () => Promise<boolean>
  /** Whether the user may play the passages in which a selling point was mentioned. */
  mayHear?: () => Promise<boolean>
}

const key: InjectionKey<CustomerSource> = Symbol('customer')

export function provideCustomer({ read = memberReads, gate, mayHear = gate }: Partial<CustomerSource>) {
  provide(key, { read, gate, mayHear })
}
export const useCustomerSource = () => inject(key)!

/** A user who may not follow the customer may not change anything else either. If that is unknown, the server decides. */
export const isViewOnly = ({ isFocusBtn }: { isFocusBtn?: boolean | null }) => isFocusBtn === false

/** A talk point of a customer's recordings, to be heard and commented on. */
export interface SliceTarget {
  targetType: 'maidian' | 'fengkong'
  targetId: string
  /** The name of the talk point in comments. */
  targetName: string
  audioIds: string[]
}

export function sliceTarget(
  targetType: SliceTarget['targetType'],
  { speechId, speechName }: { speechId: string, speechName: string },
  dimension: string | undefined,
  audioIds?: string[] | null,
): SliceTarget {
  const targetName = dimension ? `${speechName}:${dimension}` : speechName
  return { targetType, targetId: speechId, targetName, audioIds: audioIds ?? [] }
}
