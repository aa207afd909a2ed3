import { dimensionSelectList, speechRank, tagDimensionSelectList, tagRank } from '@/api/cockpit'

/** The requests, texts and ranking page of each word card, by the card's code. */
export const sources = {
  portraitCard: {
    allStages: '全部状态',
    dimensions: dimensionSelectList,
    words: async (query: Parameters<typeof speechRank>[0]) => (await speechRank(query))?.speechRank ?? [],
    link: '排行',
    page: '/plapp-aicard/cockpit/keywordp',
  },
  tagCard: {
    allStages: '全部来访阶段',
    dimensions: tagDimensionSelectList,
    words: async (query: Parameters<typeof tagRank>[0]) => (await tagRank(query))?.tagSpeechRank ?? [],
    link: '标签排行',
    page: '/plapp-aicard/cockpit/tagp',
  },
}

export const visitStages = ['首访', '复访', '三访', '四访', '五访及以上'].map((label, at) => ({ label, cusStatus: String(31 + at) }))
