/*
 * Tells anyone who asks that there is no update.
 */
import { getUpdate } from '@/api/upgrade'
import { answerAnyone } from '../http'

answerAnyone(getUpdate, () => null)
