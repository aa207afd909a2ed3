import type { Component } from 'vue'
import type { Bones } from '../SkeletonBars.vue'
import type { CardConfig, StatQuery } from '@/api/analytics'
import { isRecord } from '@/utils/types'

export interface Option { key: string | number, label: string }

/** One section of a card's settings. */
export interface Setting {
  key: keyof CardConfig
  section: string
  /** "bands" are stretches of minutes, typed by the user. */
  kind: 'one' | 'many' | 'bands'
  options: Option[]
  /** The message for a user who leaves the setting empty. */
  needed?: string
}

type Given<Data> = { [Key in keyof Data]?: Data[Key] | null } | null | undefined

/** Takes from `empty` what an answer leaves out, also in the records inside the answer. */
export function fillDefaults<Data extends object>(empty: Data, answer: Given<Data>): Data {
  const defaults = empty as Record<string, unknown>
  const entries = Object.entries(answer ?? {})
    .filter(([, value]) => value != null)
    .map(([name, value]) => [name, isRecord(defaults[name]) ? fillDefaults(defaults[name], value as object) : value])
  return { ...empty, ...Object.fromEntries(entries) }
}

export type Target = [address: string, query?: Record<string, unknown>]

export interface CardKind<Data = any> {
  /** The explanation behind a question mark before the title. */
  tip?: string
  /** A label at the end of the title row. */
  mark?: string
  /** The setting that can be changed in the title row, too. */
  pills?: keyof CardConfig
  settings?: Setting[]
  /** Returns why the card would have nothing to show with these settings. */
  refuse?: (config: CardConfig) => string | undefined
  /** What an answer leaves out, or sends as null, is taken from here. */
  empty: NoInfer<Data>
  /** `picked` is the tab chosen inside the card. `former` is the data that the card has shown before, if the period and the customers are the same. */
  load: (query: StatQuery, picked: string, former?: Data) => Promise<Given<Data>>
  /** After a change in the settings sheet, the old figures stay until the new ones are loaded. */
  keepsOldFigures?: true
  /** How the card appears while its figures are loading. */
  bones: (config: CardConfig) => Bones
  body: Component
  /** Returns the props of `body`. */
  view: (data: Data, config: CardConfig) => object
  /** The page behind the card; without one a tap does nothing. */
  target?: (data: Data, config: CardConfig) => Target | undefined
}

/** Lets the compiler check that a card shows the data that it loads. */
export const cardKind = <Data>(kind: CardKind<Data>): CardKind => kind

const detail = (page: string): Target => [`/plapp-lumen/dataDetail/${page}`]
/** Leads to the page only if `when` finds something to show. */
export function toDetailPage<Data>(page: string, when: (data: Data) => unknown = () => true) {
  return (data: Data) => when(data) ? detail(page) : undefined
}

type Labels = [key: string | number, label: string][]
const options = (labels: Labels): Option[] => labels.map(([key, label]) => ({ key, label }))

export const limits: Setting = { key: 'limit', section: '展示条数', kind: 'one', options: options([['3', '3条'], ['6', '6条'], ['10', '10条']]) }
export function singleChoice(key: keyof CardConfig, section: string, labels: Labels): Setting {
  return { key, section, kind: 'one', options: options(labels) }
}
export function multipleChoice(key: keyof CardConfig, section: string, labels: Labels, needed?: string): Setting {
  return { key, section, kind: 'many', options: options(labels), needed }
}

export const NO_DATA_CHOSEN = '至少选择一个展示数据'
export const limitOf = ({ limit }: CardConfig, otherwise = 10) => Number(limit) || otherwise
/** The chosen rows in the order of the list, not in the order in which the user chose them. */
export const chosenOf = <Row extends { key: string }>(rows: Row[], keys: string[] = []) => rows.filter(({ key }) => keys.includes(key))
