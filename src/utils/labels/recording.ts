import type { Labels } from '../types'

export const audioStatus: Labels = { 0: '待转写', 1: '文本转取中', 2: '文本转写成功', 3: '分析中', 4: '分析完成', 5: '文本转取失败', 6: '分析失败' }
export const audioType: Labels = { 0: '无效', 1: '有效' }
/** Why a recording is not valid. */
export const audioEditTxt = ['录音过短', '空录音', '声音模糊', '其他']

/** The categories of the analysis models, and the background colours of their findings. */
export const modelType: Labels = { 1: '销讲模型', 2: '需求挖掘', 3: '风控模型', 4: '标签模型' }
export const modelTypeStyle: Labels = { 1: '#0c5eff1a', 2: '#722ed11a', 3: '#46b57824', 4: '#1aff9e0d' }
