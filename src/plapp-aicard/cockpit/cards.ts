import type { Component } from 'vue'
import type { CardCode, CockpitCard } from '@/api/cockpit'
import HighCustomers from './components/people/HighCustomers.vue'
import RankCard from './components/ranking/RankCard.vue'
import RiskCustomers from './components/risks/RiskCustomers.vue'
import RiskT from './components/risks/RiskT.vue'
import { isBound } from './components/searchItem'
import FirstInterview from './components/talk/FirstInterview.vue'
import MovingLine from './components/talk/MovingLine.vue'
import Analysis from './components/visits/Analysis.vue'
import RecordingData from './components/visits/RecordingData.vue'
import VisitingData from './components/visits/VisitingData.vue'
import WordCard from './components/words/WordCard.vue'

/** The component of each card, by the card's code from the server. */
const cards: Record<CardCode, Component> = {
  visit: VisitingData,
  audio: RecordingData,
  transform: Analysis,
  saleCard: FirstInterview,
  demandCard: FirstInterview,
  sceneCard: MovingLine,
  portraitCard: WordCard,
  tagCard: WordCard,
  highIntent: HighCustomers,
  riskCard: RiskCustomers,
  serveDur: RankCard,
  essayContribute: RankCard,
  essayLearn: RankCard,
}

/** Cards that use another component if they are bound to one dimension or talk point. */
const boundCards: Partial<Record<CardCode, Component>> = {
  riskCard: RiskT,
}

/** Undefined for cards that this version doesn't know. */
export function cardFor(card: CockpitCard): Component | undefined {
  const bound = isBound(card) ? boundCards[card.cardCode] : undefined
  return bound ?? cards[card.cardCode]
}
