import type { CardKind } from './kind'
import { portraitInsightCard } from '@/api/analytics'
import { cardKind } from './kind'
import { peopleCards } from './peopleCards'
import PortraitBody from './PortraitBody.vue'
import { rankCards } from './rankCards'
import { speechCards } from './speechCards'
import { tileCards } from './tileCards'

/** Every kind of card that the home can show, by the type that the server gives it. */
export const cardKinds: Record<string, CardKind | undefined> = {
  ...tileCards,
  ...rankCards,
  ...peopleCards,
  ...speechCards,
  portrait_insight: cardKind({
    empty: { portraits: [] },
    load: portraitInsightCard,
    bones: () => [[88, 2], [88, 2], [36]],
    body: PortraitBody,
    view: ({ portraits }) => ({ portraits }),
  }),
}
