import * as analytics from '@/api/analytics'
import * as detail from '@/api/analyticsDetail'
import { reads } from '../../core/writes'

const { salesTalk, demandTalk, ...others } = detail

/** Figures are asked for with all that they are counted by. */
export const reading = reads(...[analytics, others, salesTalk, demandTalk].flatMap(Object.values))
