import * as analytics from '@/api/analytics'
import { reads } from '../writes'

/** Figures are asked for with all that they are counted by. */
export const reading = reads(...Object.values(analytics))
