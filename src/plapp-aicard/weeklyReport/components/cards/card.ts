import type { Tile } from '../CardGird.vue'
import type { Remark } from '@/api/weekly'

export interface CardProps {
  reportId: string
  /** The remark on this card by the person who interprets the report. */
  readerInfo: Remark
  /** False for readers of a shared link, who can only read. */
  shareType: boolean
  /** A tap on a tile shows the words of its talk point. */
  jump: boolean
}

/** What the user sends to many consultants at once: a reminder of `num` visits, or a talk point to study. */
export type Batch
  = | { type: 'remind', num: number }
    | { type: 'push', pushName: string, speechId: string, userIds: { userId: string, speechRate: number }[] }

/** A change as one number. The server sends its size, and whether the figure rose. */
export const signed = (size = 0, ifUp = true) => ifUp ? size : -size

/** A tile for each label; figures that the server leaves out are 0. */
export function tilesOf<Key extends string>(labels: Partial<Record<Key, string>>, figures?: Partial<Record<Key, unknown>>): Tile[] {
  const entries = Object.entries(labels) as [Key, string][]
  return entries.map(([key, name]) => ({ key, name, num: Number(figures?.[key] ?? 0) }))
}
