import { DAY, HOUR, MINUTE, startOfDay } from '@/utils/date'
import { uploadUrl } from '../core/files'
import { createRandom } from '../core/random'
import { dimensions, modelOf, talkPointOf } from '../models/modelOutline'
import { cutSound } from '../recordings/sound'

/** -1 disabled, 0 waiting for a decision, 1 accepted, 2 refused. */
type Status = -1 | 0 | 1 | 2

export interface EssayFact {
  id: string
  tenantId: string
  /** The talk point that it is written for. */
  speechId: string
  /** 1: the company's standard; others are contributed. */
  essayType: number
  authorId: string
  essay: string
  createTime: number
  status: Status
  /** When a reviewer decides about a waiting essay. */
  reviewAt?: number
}

/** A user has read an essay aloud. `url` is the recording. */
interface Study { essayId: string, userId: string, url: string, seconds: number, createTime: number }

const REVIEW_MS = 60000
const MIN_LENGTH = 20

export function statusOf({ status, reviewAt, essay }: EssayFact): Status {
  return !reviewAt || Date.now() < reviewAt ? status : essay.length < MIN_LENGTH ? 2 : 1
}

const texts: [speechId: string, authorId: string, essay: string, status?: Status][] = [
  ['921', '108', '您好，欢迎来到云栖江湾。我是您今天的置业顾问，先请您坐下喝杯茶，我想了解一下您这次看房主要是自住还是改善？'],
  ['921', '101', '欢迎您！看您是从滨江那边过来的，路上还顺利吗？我们先到沙盘这边，我用三分钟把整个板块给您讲清楚。'],
  ['922', '102', '您之前来过这一带吗？来过的话，我就不从地图讲起，直接带您看您关心的那几栋。'],
  ['901', '108', '小区东门出去三百米就是云栖实验小学，今年刚划进学区，孩子自己走路五分钟就到。划片文件我这里有复印件，您可以拍一份回去和家里人商量；以后每年以教育局公布的为准，这一点我先跟您说在前面。'],
  ['901', '105', '您孩子几岁了？明年上一年级的话，我们最晚八月底前要把户口落好，我把时间给您倒着排一遍。'],
  ['902', '108', '从项目步行八分钟就是地铁六号线江湾站，到市中心二十五分钟，不用换乘。您平时上班在哪一带？我给您算一下门到门的时间。'],
  ['902', '103', '您说每天坐地铁，那我带您从南门走一遍到站口，雨天也有连廊，您自己掐个表。'],
  ['903', '101', '这套三房我建议您从餐厅看起：左手厨房，右手客厅，站在这里两个孩子在哪儿您都看得见。'],
  ['903', '106', '四房的客厅开间四米二，连着七米的阳台。现在是下午三点，您看太阳照到哪里，冬天还要再往里走一米。'],
  ['923', '102', '买菜在南门口，购物中心地铁两站。周末不想做饭的时候，楼下这条街够您吃一个月不重样。'],
  ['924', '105', '一户一点二个车位，全部在地下，孩子在院子里跑，您在楼上不用喊。'],
  ['925', '108', '均价三万二，楼层不同会有差别。我先把您看中的这两套总价写下来，您对着看，心里就有数了。'],
  ['926', '103', '首套首付两成，大约八十二万，月供一万四上下。如果月供想压到一万以内，首付要到四成五，我两种都给您算在一张表上。'],
  ['927', '101', '光听我说没有用，您亲自去量一量冰箱位。样板间就在楼上，来回十分钟，鞋套我已经准备好了。'],
  ['928', '106', '登记意向不收钱，保留三天。三天里您随时可以不要，我也不会催您，到时候给您发一条消息确认。'],
  ['929', '102', '您家里还有谁要一起拿主意？周六上午十点人最少，我把十二楼那套钥匙先借好，请叔叔阿姨一起来坐坐。'],
  ['904', '105', '您别急着看价格，先说说家里几口人住。老人要是同住，我建议您看带两个朝南房间的那套。'],
  ['932', '108', '为了不让您白跑，我先问一句：首付这一块，您是已经准备好了，还是要等现在的房子卖掉？'],
  ['951', '106', '您从这面墙走到那面墙，一共七步。普通的三房是五步，多出来的两步，就是孩子的爬行垫。'],
  ['953', '103', '这个冰箱位留了一米，您家的双开门九十一公分，连散热都够。旁边的高柜放米面油，一袋都不用堆在地上。'],
  ['926', '101', '首付不够也没关系，先买了再说，办法总比困难多，回头我帮您想想怎么凑。', -1],
  ['925', '101', '价格您放心，肯定给您最低。', 2],
  ['929', '101', '今天您先回去商量，我把两套的对比表发到您微信。明晚八点我给您打个电话，您看方便吗？', 0],
  ['961', '108', '划片以教育局当年的文件为准。今年小区刚划进学区，文件的复印件给您一份；以后每年一公布，我当天告诉您。'],
  ['962', '103', '您公司在市中心哪个路口？从江湾站上车二十五分钟，不用换乘。您挑一个早高峰，我陪您坐一趟，心里就有数了。'],
  ['963', '106', '阳台七米，朝南。冬天下午您站在这里，太阳照得到沙发；晒被子、养花、孩子玩各占一段，谁也不挤谁。'],
  ['964', '101', '十二楼前面没有遮挡。我们坐电梯上去，您自己在窗口站一分钟，再决定值不值这点楼层差价。'],
]

/** The newest first. */
export const essays: EssayFact[] = texts.map(([speechId, authorId, essay, status = 1], at) => ({
  id: String(8101 + at),
  tenantId: '301',
  speechId,
  essayType: authorId === '108' ? 1 : 2,
  authorId,
  essay,
  createTime: startOfDay() - (at * 3 + 1) * DAY + (17 + at % 4) * HOUR + at * 7 * MINUTE,
  status,
}))

export function contribute(about: Pick<EssayFact, 'id' | 'tenantId' | 'speechId' | 'authorId' | 'essay'>): void {
  essays.unshift({ ...about, essayType: 2, createTime: Date.now(), status: 0, reviewAt: Date.now() + REVIEW_MS })
}

export function rewrite(essay: EssayFact, text: string): void {
  Object.assign(essay, { essay: text, reviewAt: Date.now() + REVIEW_MS })
}

export const isAccepted = (essay: EssayFact) => statusOf(essay) === 1

/** The names of a talk point, its dimension and its model. */
export function pathOf(speechId: string) {
  const { name: speechName, modelId, dimensionId } = talkPointOf(speechId)!
  return { modelName: modelOf(modelId)!.modelName, dimensionName: dimensions.find(({ id }) => id === dimensionId)!.name, speechName }
}

// ── Who studied what, and who wrote how much ────────────────────────────────

const { randomInt, randomBool } = createRandom(20260521)
const reading = cutSound(600, 8185)

const consultants = ['101', '102', '103', '105', '106', '107']
/** A random time between `time` and now. */
const sometimeSince = (time: number) => time + Math.floor((Date.now() - time) * randomInt(5, 95) / 100)

function studiesOf({ id: essayId, authorId, createTime }: EssayFact): Study[] {
  const readers = consultants.filter(userId => userId !== authorId && randomBool(0.4))
  return readers.map(userId => ({ essayId, userId, url: reading, seconds: 8, createTime: sometimeSince(createTime) }))
}

/** The newest last. */
export const studies = essays.filter(isAccepted).flatMap(studiesOf).sort((a, b) => a.createTime - b.createTime)

export function addStudy(essayId: string, userId: string, fileId: string, seconds: number): void {
  studies.push({ essayId, userId, url: uploadUrl(fileId), seconds, createTime: Date.now() })
}

/** Essays of a company; the times and talk points narrow them further. */
interface EssayScope { tenantId: string, from?: number, to?: number, speechIds?: string[] }

const isInPeriod = (time: number, { from = 0, to = Infinity }: EssayScope) => from <= time && time <= to
function isInScope({ tenantId, speechId }: EssayFact, within: EssayScope): boolean {
  return tenantId === within.tenantId && (within.speechIds?.includes(speechId) ?? true)
}

/** The essays that colleagues have contributed in the period. */
export function contributionsIn(within: EssayScope): EssayFact[] {
  const contributed = essays.filter(({ essayType }) => essayType !== 1)
  return contributed.filter(essay => isInScope(essay, within) && isInPeriod(essay.createTime, within))
}
/** The essays that users can study. */
export const lessonsIn = (within: EssayScope) => essays.filter(essay => isAccepted(essay) && isInScope(essay, within))
/** Each time that one of these essays was read aloud in the period. */
export function studiesIn(within: EssayScope): Study[] {
  const lessonIds = new Set(lessonsIn(within).map(({ id }) => id))
  return studies.filter(({ essayId, createTime }) => lessonIds.has(essayId) && isInPeriod(createTime, within))
}
