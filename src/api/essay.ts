import type { Picture } from './account'
import type { PageOf } from './page'
import { service } from './endpoint'
import { services } from './services'

/** A text that shows how to explain a talk point. Consultants learn from it. */
export interface Essay {
  id: string
  essay: string
  /** 1: the standard one; others are contributed. */
  essayType: number
  user: { name: string, avatar?: Picture }
}

/** Where an essay belongs: a talk point of a model. */
export interface EssayPath { modelName?: string, dimensionName?: string, speechName?: string }

export interface EssayRow extends EssayPath {
  essayId: string
  essay: string
  essayType: number
  createTime: string
  /** The author's. */
  avatar?: Picture
}

/** 0 not studied, 1 studied, 2 disabled. */
export interface StudyRow extends EssayRow { studyStatus: number }
/** -1 disabled, 0 waiting for a decision, 1 accepted, 2 refused. */
export interface ContributedRow extends EssayRow { status: number }

/** The filter of the lists; null means all. */
export interface EssayChoice { modelId: string | null, dimensionId: string | null, speechId: string | null, studyStatus: number | null }
type ListForm = EssayChoice & { page: number, size: number }

export interface StudyRecord { fileId: Picture, createTime: string }

export interface EssayDetail extends Omit<EssayRow, 'createTime'> {
  studyUserList?: { userId: string, avatar?: Picture }[]
  /** The user's own. */
  essayRecordList?: StudyRecord[]
}

/** A talk point for which essays are wanted. */
export interface WantedSpeech extends EssayPath { speechId: string, standardEssayList?: string[] }

export interface ModelChoice {
  modelId: string
  modelName: string
  dimensionInfos?: { dimensionId: string, dimensionName: string, speechInfos?: { speechId: string, speechName: string }[] }[]
}

const { get, post } = service(services.DEFAULT)
const quiet = { toast: 'none' } as const

export const essayCollectBySpeech = get<{ speechId: string }, Essay[]>('/essayCollect/by-speech')
export const fetchModelCurrentListApi = get<undefined, ModelChoice[]>('/essayCollect/model/selector')

// ── Learning ────────────────────────────────────────────────────────────────

export const getEssayListApi = post<ListForm, PageOf<StudyRow>>('/app/essay/page', quiet)
export const getEssayDetailApi = get<{ essayId: string }, EssayDetail>('/app/essay/detail/{essayId}')
/** `duration` in seconds. */
export const essayRecordApi = post<{ essayId: string, fileId: string, fileSize: '', duration: number }, null>('/app/essay/study')

// ── Contributing ────────────────────────────────────────────────────────────

export const getMyEssayListApi = post<ListForm & { status: number | null }, PageOf<ContributedRow>>('/app/essay/contribute/page', quiet)
export const getContributeApi = post<undefined, { contributedNum: number, acceptedNum: number }>('/app/essay/contribute/stat', quiet)
export const editContributeApi = post<{ essayId: string, essay: string }, null>('/app/essay/contribute/edit')
export const essayCommitInfoApi = get<undefined, WantedSpeech[]>('/essayCollect/speech/essays', quiet)
interface WrittenSpeech extends WantedSpeech {
  essayList: string[]
  /** The same texts, each with its length. */
  essayArr?: { essay: string, nums: number }[]
}
export const essayCommitApi = post<{ essayCollectCommitInfos: WrittenSpeech[] }, null>('/essayCollect/commit')
