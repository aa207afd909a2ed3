import * as analytics from '@/api/analytics'
import * as detail from '@/api/analyticsDetail'
import { reads } from '../../core/writes'

const { salesTalk, demandTalk, ...others } = detail

/** These requests change nothing. Most are sent by POST, because they carry filters. */
export const reading = reads(...[analytics, others, salesTalk, demandTalk].flatMap(Object.values))
