import type { ReportVisit } from '@/api/report'

/** What can be done from the card of a visit. */
export type VisitAction = 'bindAudio' | 'showSpeechPop' | 'showDemandPop' | 'showPortraitPop' | 'showWarnPop' | 'approveVisit'
export type VisitActions = Record<VisitAction, (entry: ReportVisit) => unknown>
