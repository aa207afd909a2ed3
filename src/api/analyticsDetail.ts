import type { Measure, Person, Rate, StatQuery } from './analytics'
import type { RecordingHits } from './audio'
import { service } from './endpoint'
import { services } from './services'

/** What the pages behind the cards of the analytics home show: figures by team, period and consultant. */

export interface Team { teamId: string, teamName: string, userIds: string[] }
/** Empty: the whole project. */
export interface OfTeam { teamId: string }

/** Loads more periods: earlier ones on the left, later ones on the right. `offset`: how many periods on that side are loaded already. The first period on the left is that of the query. */
export interface SeriesQuery extends OfTeam { direction: 'left' | 'right', offset: number, size: number }
export interface Period { startTime: string, endTime: string }
/** The oldest first. */
export interface Series<Item> { hasMore: boolean, offset: number, content: (Period & Item)[] }

/** `rate`: the share in percent. */
export interface Counted { count: number, rate: number }
interface Valued { value: number | null }

const { post } = service(services.LUMEN)
const stat = <Out, More = object>(path: string) => post<StatQuery & More, Out>(path)

// ── Reception time ──────────────────────────────────────────────────────────

export interface OfBand { duration: string, start: number, end: number }
interface InBand { visitNum: number, visitRate: number }
export const getTimeTeamApi = stat<(Team & InBand)[], OfBand>('/visit/timer/team/stat')
export const getTimeTimeApi = stat<Series<InBand>, OfBand & SeriesQuery>('/visit/timer/date/stat')
export const getTimeUserApi = stat<(Person & InBand)[], OfBand & OfTeam>('/visit/timer/user/stat')

// ── Intent and deals ────────────────────────────────────────────────────────

interface Consultants { consultants: (Omit<Person, 'avatar'> & { userAvatar: Person['avatar'] } & Counted)[] }

export interface OfLevel { intentLevel: string }
export const getIntentLevelApi = stat<{ intentLevels: (Counted & OfLevel)[] }>('/data/intent/levels')
export const getIntentTeamApi = stat<{ teams: (Team & Counted)[] }, OfLevel>('/data/intent/teams')
export const getIntentTimeApi = stat<Series<Counted>, OfLevel & SeriesQuery>('/data/intent/periods')
export const getIntentUserApi = stat<Consultants, OfLevel & OfTeam>('/data/intent/users')

/** Without `dealStatus`: all stages. */
export interface OfStage { dealStatus?: number[] }
export const getDealApi = stat<{ deal: Counted, deals: (Counted & { deal: number, dealText: string })[] }>('/data/deal/deals')
export const getDealTeamApi = stat<{ teams: (Team & Counted)[] }, OfStage>('/data/deal/teams')
export const getDealTimeApi = stat<Series<Counted>, OfStage & SeriesQuery>('/data/deal/periods')
/** The server's own path begins with two slashes. */
export const getDealUserApi = stat<Consultants, OfStage & OfTeam>('//data/deal/users')

// ── Visits ──────────────────────────────────────────────────────────────────

/** Empty: visits of every kind. */
export interface OfVisits { visitType: string }
export const getVisitTeamApi = stat<{ teams: (Team & Valued)[] }, OfVisits>('/data/visit/team')
export const getVisitTimeApi = stat<Series<Valued>, OfVisits & SeriesQuery>('/data/visit/time')
export const getVisitUserApi = stat<{ ranks: (Person & Valued)[] }, OfVisits & OfTeam>('/data/visit/rank')

// ── Work ────────────────────────────────────────────────────────────────────

export const getQualityTeamApi = stat<Record<'serviceScoreList' | 'visitTimer', (Team & Measure)[]>>('/work/quality/team/stat')
export const getQualityTimeApi = stat<Series<{ serviceScoreRate: number | null, visiTimerRate: number | null }>, SeriesQuery>('/work/quality/date/stat')

/** `rate`: "audio" for recordings, "dizev" for assessments. */
export interface OfRate { rate: string }
export const getDisplayTeamApi = stat<{ teamRates: (Team & Partial<Record<'audioRate' | 'dizevRate', Rate>>)[] }, OfRate>('/data/job-performance/team')
export const getDisplayTimeApi = stat<Series<Valued>, OfRate & SeriesQuery>('/data/job-performance/time')
export const getDisplayUserApi = stat<{ ranks: (Person & Valued)[] }, OfRate & OfTeam>('/data/job-performance/rank')

export interface OfUsage { usageDataType: string }
export const geUseTeamApi = stat<{ teams: (Team & Record<'dailyTimeAvg' | 'reviewAudio' | 'learningTimes', number>)[] }, OfUsage>('/data/usage-data/team')
export const geUseTimeApi = stat<Series<Valued>, OfUsage & SeriesQuery>('/data/usage-data/time')
export const geUseUserApi = stat<{ ranks: (Person & Valued)[] }, OfUsage & OfTeam>('/data/usage-data/rank')

// ── Talk: how much of a model the consultants said ──────────────────────────

/** `showDimension`: the selling points alone, or all. */
export interface OfModel { modelId: string, showDimension?: string }
/** What the user has chosen, each with its name. Empty: nothing chosen. */
export interface OfTalk extends OfModel, OfTeam {
  modelName: string
  visitType: string
  teamObj: { teamName?: string }
  userId: string
  userName: string
  dimensionId: string
  dimensionName: string
  speechId: string
  speechName: string
}

interface Told { rate: number | null }
export interface DimensionRate extends Told { dimensionId: string, dimensionName: string }
export interface SpeechRate extends Told { speechId: string, speechName: string }

function talk(path: string) {
  return {
    types: stat<({ visitType: string } & Told)[], OfModel>(`${path}/visit/status/stat`),
    teams: stat<(Omit<Team, 'userIds'> & Told)[], OfModel & { visitType: string }>(`${path}/team/stat`),
    dimensions: stat<{ visitType: string, dimensionList: DimensionRate[] }[], OfTalk>(`${path}/dimension/stat`),
    speeches: stat<SpeechRate[], OfTalk>(`${path}/speech/stat`),
    people: stat<(Person & Told)[], OfTalk>(`${path}/user/stat`),
  }
}
export const salesTalk = talk('/data/pin-talk')
export const demandTalk = talk('/data/demand')

// ── Consultants behind a row of a ranking ───────────────────────────────────

interface OfPoint { speechId: string, visitType: string, sort: string }
export type PersonRate = Person & { rate: number | null }
export type PersonCount = Person & { num: number }

export const getSellUserhApi = stat<PersonRate[], OfPoint>('/speech/sale/user/stat')
export const getDemandCountUserApi = stat<PersonRate[], OfPoint>('/demand/user/stat')
export const getHotWordUserApi = stat<PersonCount[], { dimensionId: string, speechId: string, ruleName: string }>('/sale/hot/words/user/stat')
export const getSpecialCountUserApi = stat<PersonCount[], { dimension: string, visitLabel: string }>('/special/visit/user/stat')
export const getWarnCountUserApi = stat<(PersonCount & { hitIdList: string[] })[], { dimension: string, speechId: string }>('/risk/user/stat')
export const speechDetailApi = service(services.DEFAULT).post<{ hitIdList: string[] }, RecordingHits[]>('/audio/nlp/risk/speech:hitList')

// ── What customers said against buying ──────────────────────────────────────

export interface OfClass { className: string }
export interface Passage { cusName: string, cusPhone: string, text: string, audioId: string }
export const getAttantionTotaleApi = stat<{ total: number }, OfClass>('/data/resistance-point/detail/texts/total')
export const geAttentionListApi = stat<{ contents: Passage[], more: boolean }, OfClass & { page?: number, pageSize?: number }>('/data/resistance-point/detail/texts')
export const geAttentionAIApi = stat<{ aiAnalysis: string }, OfClass>('/data/resistance-point/detail/ai')
