import { DAY, fromDate, startOfDay } from '@/utils/date'
import { projects } from '../account/organization'
import { consultantsIn } from '../account/people'
import { lookup } from '../core/lookup'
import { createRandom } from '../core/random'
import { containsText } from '../core/texts'

export type IntentLevel = 'A' | 'B' | 'C' | 'D' | 'E'
/** 0 none, 1 认筹, 2 认购, 3 签约. */
export type DealStage = 0 | 1 | 2 | 3

export interface Customer {
  /** The id in the customer book. The other systems have their own ids for the same person, or no record. */
  id: string
  dizevId?: string
  zeVovozId?: string
  thirdId?: string
  name: string
  phone: string
  gender: number
  avatar?: { url: string }
  estateId: string
  consultantId: string
  /** How likely the customer is to buy, as rated by the consultant and by the model. Empty until it is rated. */
  intent: IntentLevel | ''
  aiIntent: IntentLevel | ''
  deal: DealStage
  /** False: the consultant no longer looks after this customer. */
  valid: boolean
  /** The users who follow the customer. */
  followers: string[]
  /** What is known about the customer. */
  profile: Profile
}

export interface Profile {
  purpose: string
  rooms: string
  budget: string
  concerns: string[]
  home: string
  work: string
  family: string
  bought: string
  /** A wish in the customer's own words. */
  wish: string
  /** `area` in square metres, `downPayment` in percent. */
  area: string
  downPayment: string
  moveIn: string
  /** The address of what the customer looked at online. */
  tour: string
  payment: string
  decides: string
  schooling: string
  floors: string[]
  /** Other projects that the customer compares with this one. */
  rivals: string
}

const nothingKnown = (): Profile => ({ purpose: '', rooms: '', budget: '', concerns: [], home: '', work: '', family: '', bought: '', wish: '', area: '', downPayment: '', moveIn: '', tour: '', payment: '', decides: '', schooling: '', floors: [], rivals: '' })

const surnames = [...'沈顾梁方许韩苏唐罗江叶宋程陆谢姚汪丁任姜范陶夏彭']
const names = {
  1: ['嘉禾', '文博', '思远', '志远', '立新', '亦舟', '子谦', '景行', '明哲', '承宇', '浩然', '致远'],
  2: ['知夏', '念', '小曼', '若溪', '书意', '婉宁', '静姝', '清越', '语桐', '安然', '可欣', '雨微'],
}
const faces = { 1: ['short', 'suit', 'glasses', 'grey'], 2: ['long', 'bob', 'bun', 'lady'] }
export const choices = {
  purpose: ['自住', '改善', '投资', '给父母', '学区'],
  rooms: ['两房', '三房', '四房', '复式'],
  budget: ['300万以下', '300-400万', '400-500万', '500-600万', '600万以上'],
  concerns: ['学区', '地铁距离', '户型采光', '价格', '物业服务', '停车位', '园林环境', '升值空间'],
  home: ['上城区', '拱墅区', '西湖区', '滨江区', '萧山区'],
  work: ['钱江新城', '未来科技城', '滨江高新区', '武林商圈'],
  family: ['单身', '二人世界', '三口之家', '四口之家', '三代同堂'],
  bought: ['首次置业', '二次置业', '三次及以上'],
  payment: ['一次性付款', '商业贷款', '公积金贷款', '组合贷款'],
  decides: ['本人', '配偶', '父母', '共同决定'],
  schooling: ['学龄前', '小学', '初中', '高中及以上', '无在读子女'],
  floors: ['低楼层', '中楼层', '高楼层', '顶楼'],
} as const

/** Singles have no spouse to ask. */
export const decidersOf = ({ family }: Profile) => choices.decides.filter(decider => family !== '单身' || decider !== '配偶')

const { randomInt, randomBool, randomItem, randomItems } = createRandom(20260516)
const levels: IntentLevel[] = ['A', 'A', 'B', 'B', 'B', 'C', 'C', 'D', 'E']

let nextId = 11000

/** 0 for the smallest flats. */
const sizeOf = (rooms: string) => choices.rooms.findIndex(name => name === rooms)

/** The larger the flat that customers want, the more they can pay. */
function createProfile(): Profile {
  const purpose = randomItem(choices.purpose)
  const rooms = randomItem(choices.rooms)
  return {
    ...nothingKnown(),
    purpose,
    rooms,
    budget: randomItem(choices.budget.slice(sizeOf(rooms), sizeOf(rooms) + 2)),
    concerns: randomItems(choices.concerns, randomInt(1, 3)),
    home: randomItem(choices.home),
    work: randomItem(choices.work),
    family: randomItem(choices.family),
    bought: randomItem(choices.bought),
  }
}

function createCustomer(estateId: string, consultantId: string): Customer {
  const id = String(++nextId)
  const gender = randomItem([1, 2] as const)
  const intent = randomItem(levels)
  return {
    id,
    dizevId: randomBool(0.8) ? `d${id}` : undefined,
    zeVovozId: randomBool(0.9) ? `z${id}` : undefined,
    thirdId: randomBool(0.5) ? `t${id}` : undefined,
    name: randomItem(surnames) + randomItem(names[gender]),
    phone: `1${randomItem(['37', '38', '39', '50', '58', '59', '86'])}${String(randomInt(0, 99999999)).padStart(8, '0')}`,
    gender,
    avatar: randomBool(0.7) ? { url: `/files/faces/${randomItem(faces[gender])}.svg` } : undefined,
    estateId,
    consultantId,
    intent,
    aiIntent: randomBool(0.7) ? intent : randomItem(levels),
    deal: intent < 'C' && randomBool(0.4) ? randomItem([1, 1, 2, 3]) : 0,
    valid: randomBool(0.93),
    followers: randomBool(0.2) ? [consultantId] : [],
    profile: createProfile(),
  }
}

/** How many customers a consultant has in a project. The demo consultant has the most. */
const customerCountFor = (personId: string) => personId === '101' ? 24 : randomInt(6, 12)

function customersFor(consultantId: string, estateId: string): Customer[] {
  return Array.from({ length: customerCountFor(consultantId) }, () => createCustomer(estateId, consultantId))
}

export const customers = projects.flatMap(({ id: estateId }) => consultantsIn(estateId).flatMap(({ id }) => customersFor(id, estateId)))

export const matchesNameOrPhone = ({ name, phone }: Customer, key: string) => containsText(name, key) || containsText(phone, key)

/** Random numbers for facts that only some customers have told. */
const profileRandom = createRandom(20260530)
const wishes = [
  ...['想要安静一点的楼层', '离学校越近越好', '老人腿脚不便，要有电梯', '采光好，阳台能养花', '晚上下班停车方便', '孩子明年上小学', '客厅要朝南', '首付能不能再低一点'],
  ...['离地铁十分钟以内', '厨房要大，能做西餐', '附近有没有三甲医院', '想和父母住同一个小区', '车位是不是一户两个', '主卧要带卫生间', '不想临街，怕吵', '贷款利率能谈吗'],
  ...['得房率要高', '想要一梯两户', '小区里能遛狗', '书房要单独一间', '物业费别太高', '明年年底前要搬进去', '层高低了觉得压抑', '想要安静一点的楼层，别靠着电梯'],
]
for (const { profile } of customers.filter(() => profileRandom.randomBool(0.6))) {
  Object.assign(profile, {
    wish: profileRandom.randomItem(wishes),
    area: String((sizeOf(profile.rooms) * 2 + profileRandom.randomInt(8, 10)) * 10),
    downPayment: String(profileRandom.randomInt(2, 6) * 10),
    moveIn: fromDate(startOfDay() + profileRandom.randomInt(3, 24) * 30 * DAY, 'yyyy-MM-dd hh:mm:ss'),
    tour: `https://vr.example.com/${profileRandom.randomItem(['108', '128'])}`,
  })
}
/** Only some customers have answered these questions. */
for (const { profile } of customers.filter(() => profileRandom.randomBool(0.3)))
  Object.assign(profile, { payment: profileRandom.randomItem(choices.payment), decides: profileRandom.randomItem(decidersOf(profile)), rivals: profileRandom.randomItem(['江湾一号', '滨江壹品', '云栖府']) })

/** Adds a customer of whom only these facts are known. */
export function addCustomer(facts: Pick<Customer, 'name' | 'phone' | 'gender' | 'estateId' | 'consultantId'>): Customer {
  const id = String(++nextId)
  const ids = { id, dizevId: `d${id}`, zeVovozId: `z${id}` }
  const added: Customer = { ...facts, ...ids, intent: '', aiIntent: '', deal: 0, valid: true, followers: [], profile: nothingKnown() }
  customers.push(added)
  return added
}

const customersByAnyId = lookup(customers, ({ id, dizevId, zeVovozId, thirdId }) => [id, dizevId, zeVovozId, thirdId])
/** `id` can be the customer's id in any of the systems. */
export const customerOf = (id: string) => customersByAnyId(id)[0]
