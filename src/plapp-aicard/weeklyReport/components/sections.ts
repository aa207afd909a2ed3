import type { Component } from 'vue'
import AudioInfoCard from './cards/AudioInfoCard.vue'
import ConsultManageCard from './cards/ConsultManageCard.vue'
import DemandFirstCard from './cards/DemandFirstCard.vue'
import SpeechFirstCard from './cards/SpeechFirstCard.vue'
import SpeechSecondCard from './cards/SpeechSecondCard.vue'
import SpeechThirdCard from './cards/SpeechThirdCard.vue'
import VisitInfoCard from './cards/VisitInfoCard.vue'

/** The sections that the readers of the report can hide. */
export const sections = { visitCus: '来访客户', audioCover: '录音覆盖', scriptRate: '话术执行率', demandRate: '挖需执行率', saleMange: '销售顾问管理' }
export type Section = keyof typeof sections

interface Card { section: Section, component: Component, type?: 'speech' | 'revisit' | 'demand' }

/** The cards in their order. The server stores a remark with the card's position in this list. */
export const cards: Card[] = [
  { section: 'visitCus', component: VisitInfoCard },
  { section: 'audioCover', component: AudioInfoCard },
  { section: 'scriptRate', component: SpeechFirstCard },
  { section: 'scriptRate', component: SpeechSecondCard, type: 'speech' },
  { section: 'scriptRate', component: SpeechThirdCard, type: 'speech' },
  { section: 'scriptRate', component: SpeechThirdCard, type: 'revisit' },
  { section: 'demandRate', component: DemandFirstCard },
  { section: 'demandRate', component: SpeechSecondCard, type: 'demand' },
  { section: 'demandRate', component: SpeechThirdCard, type: 'demand' },
  { section: 'saleMange', component: ConsultManageCard },
]
