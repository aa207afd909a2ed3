import type { ReportVisit } from '@/api/report'

/** What can be done from the card of a visit. */
export type Deed = 'bindAudio' | 'showSpeechPop' | 'showDemandPop' | 'showPortraitPop' | 'showWarnPop' | 'approveVisit'
export type Deeds = Record<Deed, (entry: ReportVisit) => unknown>
