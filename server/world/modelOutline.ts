/** How a model groups its talk points. */
interface Dimension { id: string, modelId: string, name: string, speechIds: string[] }

/**
 * Models 801, 804 and 805 have groups here. Each entry of `speechIds` must equal the id of a talk
 * point, so renumbering a point means changing it here too.
 */
export const dimensions: Dimension[] = [
  { id: '8101', modelId: '801', name: '开场破冰', speechIds: ['921', '922'] },
  { id: '8102', modelId: '801', name: '区域配套', speechIds: ['901', '902', '923'] },
  { id: '8103', modelId: '801', name: '户型讲解', speechIds: ['903', '924'] },
  { id: '8104', modelId: '801', name: '价格与付款', speechIds: ['925', '926'] },
  { id: '8105', modelId: '801', name: '促成邀约', speechIds: ['927', '928', '929'] },
  { id: '8501', modelId: '805', name: '空间感受', speechIds: ['951', '952'] },
  { id: '8502', modelId: '805', name: '收纳与精装', speechIds: ['953', '954'] },
  { id: '8401', modelId: '804', name: '关注重点', speechIds: ['941', '942', '943'] },
  { id: '8402', modelId: '804', name: '购房目的', speechIds: ['944', '945'] },
  { id: '8403', modelId: '804', name: '抗性', speechIds: ['946'] },
]

/**
 * Keeps the order of the list above; a model without groups, such as 802, gives an empty array.
 */
export const dimensionsOf = (modelId: string) => dimensions.filter(dimension => dimension.modelId === modelId)
