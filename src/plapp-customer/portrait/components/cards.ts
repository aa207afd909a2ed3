import type { Distribution, PortraitField, Share } from '@/api/portrait'
import { OTHER, UNKNOWN } from '@/utils/conditions'

/** One answer, as all charts draw it: `name` and `value` are the fields that a ring and a word cloud need. */
export interface Slice extends Omit<Share, 'value'> { name: string, value: number }

export type ChartType = 'bars' | 'ring' | 'cloud'

export interface PortraitCard extends PortraitField {
  chartType: ChartType
  /** Missing until its request has been answered. */
  slices?: Slice[]
  /** The classes into which the model has sorted the customers' own words. */
  classes?: { name: string, value: number }[]
  classifying?: boolean
}

export const isText = ({ fieldFormat }: Pick<PortraitField, 'fieldFormat'>) => fieldFormat === 3 || fieldFormat === 4

export const newCard = (field: PortraitField): PortraitCard => ({ ...field, chartType: isText(field) ? 'cloud' : 'ring' })

/** The whole field as the server sent it, since the server may need any part of it to find the answers. */
export const fieldOf = ({ chartType, slices, classes, classifying, ...field }: PortraitCard): PortraitField => field

/** The slices for unknown and for other answers come last. */
export function slicesOf(chart?: Partial<Distribution> | null): Slice[] {
  const { contentBodyList, otherContentBody } = chart ?? {}
  const shares = [...contentBodyList ?? [], ...otherContentBody ? [otherContentBody] : []]
  const slices = shares.map(({ value, ...share }) => ({ ...share, name: value === OTHER ? '其他' : value, value: share.count }))
  const last = (code?: string) => [UNKNOWN, OTHER].indexOf(code ?? '')
  return [...slices].sort((a, b) => last(a.code) - last(b.code))
}
