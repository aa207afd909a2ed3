import type { Look } from '@/components/people/Tag.vue'

/** The labels that a paragraph can have, in the order in which they are shown. */
export const contentTags: { id: number, text: string, look: Look }[] = [
  { id: 1, text: '使用最多', look: 'teal' },
  { id: 3, text: '销冠常用', look: 'violet' },
  { id: 2, text: '成交最多', look: 'blue' },
]

export const tagsOf = (ids: number[] = []) => contentTags.filter(({ id }) => ids.map(Number).includes(id))
