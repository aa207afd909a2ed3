import { heartBeat, report } from '@/api/track'
import { answerAnyone } from '../http'

/** The collector takes everything; what it was sent is seen in the browser's network view. */
answerAnyone(report, () => null)
answerAnyone(heartBeat, () => null)
