import { createChance } from './chance'
import { analyse, hits, talkPoint, talkPoints } from './models'
import { recordings } from './recordings'

/** Talk points of a model that belong together, and the words that tell them. */
const outline: Record<string, Record<string, Record<string, string[]>>> = {
  801: {
    教育配套: { 云栖实验小学: ['实验小学'], 学区划片: ['划进学区'], 对口中学: ['云栖中学'], 学校资料: ['学校的资料'] },
    交通配套: { 地铁六号线: ['六号线'], 步行距离: ['走路八分钟'], 市区通勤: ['市中心'] },
    户型设计: { 三房户型: ['一百零八平'], 四房户型: ['一百二十八平'], 客厅开间: ['客厅开间'], 南向阳台: ['阳台'], 厨房收纳: ['冰箱位'] },
    社区规划: { 车位配比: ['一点二个车位'], 人车分流: ['人车分流'], 中央景观: ['中央花园'] },
    价格政策: { 均价与总价: ['均价'], 首付方案: ['首付两成'], 月供测算: ['月供'] },
    楼层视野: { 推荐楼层: ['十二楼'], 江景视野: ['视野'] },
  },
  802: {
    购房动机: { 到访次数: ['第一次来'], 自住或投资: ['自己住'] },
    支付能力: { 首付预算: ['首付'], 月供压力: ['月供'] },
    决策进度: { 竞品对比: ['那边我也熟'], 看样板间: ['去样板间'], 意向登记: ['登记意向'], 家庭决策人: ['跟家里商量'] },
  },
  803: {
    合规话术: { 承诺学区: ['保证能上'], 私下返佣: ['私下返'] },
  },
}

let nextId = 910

export const dimensions = Object.entries(outline).flatMap(([modelId, parts]) => Object.entries(parts).map(([name, points]) => ({
  name,
  modelId,
  points: Object.entries(points).map(([point, words]) => talkPoint(String(++nextId), modelId, point, words)),
})))

const { whole } = createChance(20260519)
const points = dimensions.flatMap(dimension => dimension.points)
/** How much of the talk a consultant gets through differs from visit to visit. */
const thoroughness = new Map<string, number>()

talkPoints.push(...points)

/** A thorough consultant says most of it, every time. */
function isSaid(audioId: string): boolean {
  if (!thoroughness.has(audioId))
    thoroughness.set(audioId, whole(70, 100))
  return whole(1, 100) <= thoroughness.get(audioId)!
}

hits.push(...recordings.flatMap(recording => analyse(recording, points, isSaid)))
