import { answer } from '../core/http'

/** Like `answer`, but adds the user to the query: the figures then count the same customers as this user's customer book lists. */
export const answerFigures: typeof answer = (endpoint, run) => answer(endpoint, (query, me) => run({ ...query, me }, me))
