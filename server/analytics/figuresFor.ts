import { answer } from '../core/http'

/** Figures tell of the customers of whoever asks, as their customer book does. */
export const answerFigures: typeof answer = (endpoint, run) => answer(endpoint, (query, me) => run({ ...query, me }, me))
