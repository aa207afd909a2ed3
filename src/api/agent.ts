import type { PageOf } from './page'
import { service } from './endpoint'
import { services } from './services'

/** What a conversation is about: a module of the app, and in it perhaps one customer. */
export interface Scope { module?: string, bizId?: string, scene?: 'detail' | 'list' }

export interface OpenChat { chatId: string, agentId: string }

export interface Prompt { category: string, promptId: string, alias: string }

export interface Agent {
  id: string
  name: string
  avatar?: string
  module: string
  moduleName: string
  openingDialogue?: string
  recommendPrompts?: Prompt[]
  recommendQuestions?: string[]
}

export interface ListItem {
  id?: string
  avatar?: string
  name?: string
  phone?: string
  audioId?: string
  fileName?: string
  visitId?: string
  cusName?: string
}
export type Figures = Record<string, string | number>
export interface Reference { type: string, title: string }

/** The parts of an answer, in their order. They name pictures and avatars by the ids of their files. */
export type Block
  = | { type: 'markdown', data: { content: string, ftr_pictures?: string[], resource_pictures?: string[] } }
    | { type: 'list', subType: 'customer' | 'audio' | 'visit', data: ListItem[] }
    | { type: 'bi', subType: 'bar' | 'pie' | 'line' | 'table', data: Figures[] }
    | { type: 'ref', data: Reference[] }

export interface VisitSummary { summary: string, details?: { visitId: string, description: string }[] }

export interface Answer { contextId: string, context: string | VisitSummary | null, contextData?: Block[] | null, role?: string }

export interface PastMessage {
  role: string
  context: Answer['context']
  contextData?: Answer['contextData']
  contextId?: string
  /** 1: thumb up, -1: thumb down. */
  up?: number
  /** Milliseconds, or a date as text. */
  lastTime: number | string
}

/** Either what the user wrote, or a prompt of the agent. */
export interface Question { chatId: string, bizId?: string, context?: string, promptId?: string }

export interface PastChat { id: string, name: string, lastUserAbstract: string, lastUpdateTime: number, agent?: Pick<Agent, 'id' | 'name' | 'avatar'> }

const { get, post } = service(services.AIAGENT)

/** The page is blocked while a new conversation is being opened. These requests fail after 10 seconds, not after the usual minute, so that the user can go on. */
const brief = { timeout: 10000 }

export const agentlist = post<Pick<Scope, 'scene'>, PageOf<Agent>>('/agent/list')
export const gagentId = get<{ id: string }, Agent>('/agent/{id}', brief)
export const chatList = post<Scope, PastChat[]>('/chat/list')
/** Opens the last conversation about this topic, or begins the first one. */
export const pchatOpen = post<Scope, OpenChat>('/chat/open')
export const createChat = post<Scope, OpenChat>('/chat', brief)
/** The newest first. */
export const pchatHistory = post<{ chatId: string, lastTime: number, page: number, size: number }, PageOf<PastMessage>>('/chat/context/history')
/** The answer arrives only when the assistant has finished writing it, so the app waits up to two minutes. */
export const chatSse = post<Question, Answer>('/chat/sse', { timeout: 120000 })
/** Another answer to the last question. */
export const chatRefresh = post<Question, Answer>('/chat/refresh', { timeout: 120000 })
/** Ends an answer that is still being written. */
export const chatCloseSse = get<{ chatId: string }, null>('/chat/closeSse')
export const seeSuggested = get<{ contextId: string }, { suggests?: string[] }>('/chat/context/{contextId}/suggested', { pathValuesOnce: true, toast: 'none' })
export const contextUp = get<{ contextId: string }, null>('/chat/context/{contextId}/up')
export const contextDown = get<{ contextId: string, feedback: string }, null>('/chat/context/{contextId}/down')
