/*
 * Keeps the script library in memory: scripts with a tree of titles, and the model sentences filed
 * under those titles by `titleId`. The titles are numbered while the list is being built, so their
 * ids depend on its order.
 */
import type { ScriptTitle } from '@/api/recording'

/** A model sentence, filed under a title; cut from a recording where it has one. */
export interface ScriptSentence { id: string, titleId: string, userId: string, text: string, audioId?: string, beginTime?: number, endTime?: number }

export interface Script { id: string, name: string, estateId: string, titles: ScriptTitle[] }

let nextTitle = 6100
/**
 * The parent takes its number before its children: the first title is 6101, its three children
 * 6102 to 6104, the next title 6105. Inserting one shifts all later ids.
 */
function title(rhetoricContext: string, children: string[] = []): ScriptTitle {
  return {
    id: String(++nextTitle),
    rhetoricContext,
    children: children.map(name => title(name)),
  }
}

export const scripts: Script[] = [
  {
    id: '6001',
    name: '云栖江湾标准说辞',
    estateId: '501',
    titles: [
      title('区位与配套', ['教育配套', '交通配套', '商业与医疗']),
      title('产品价值', ['户型讲解', '园林与车位', '物业服务']),
      title('待整理'),
      title('价格与付款', ['首付与月供', '优惠说明']),
    ],
  },
  { id: '6002', name: '竞品应对说辞', estateId: '501', titles: [title('周边楼盘', ['价格对比', '距离与交通']), title('二手房', ['税费', '装修成本'])] },
  { id: '6003', name: '新人开场白', estateId: '501', titles: [title('开场')] },
]

/**
 * Importers share this one array, so change it in place.
 */
export const scriptSentences: ScriptSentence[] = []
