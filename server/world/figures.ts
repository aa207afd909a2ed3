import type { Visit } from './visits'

/** Which visits a figure of the dashboards counts, by its type; types that are not here count them all. */
export const figures: Record<string, (visit: Visit) => boolean> = {
  2: ({ order }) => order === 1,
  3: ({ order }) => order === 2,
  4: ({ order }) => order > 2,
  5: ({ special }) => Boolean(special),
  8: ({ assistantIds }) => !assistantIds.length,
}
