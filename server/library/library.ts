import type { FileKind } from '@/api/resource'
import { Buffer } from 'node:buffer'
import { DAY, fromDate, MINUTE } from '@/utils/date'
import { uploads, uploadUrl } from '../core/files'
import { newId } from '../core/http'

export interface LibraryNode {
  id: string
  estateId: string
  /** The id of the folder that contains it; "0" is the top level. */
  parent: string
  name: string
  type: FileKind
  content: string
  updateTime: number
  url: string
  /** The text of a document. */
  text: string
  state: 'NORMAL' | 'RECYCLED'
  risk: string
  /** 0: uploaded, 1: found on the web, 2: from the scripts. */
  source: number
}

/** Neither deleted nor blocked because of a risk. */
export const isReadable = ({ state, risk }: LibraryNode) => state === 'NORMAL' && risk === 'NORMAL'

type Draft = Partial<LibraryNode> & Pick<LibraryNode, 'name' | 'type'> & { daysAgo: number, children?: Draft[] }

/** Nine o'clock in Shanghai. */
const morning = new Date().setUTCHours(1, 0, 0, 0)
const speech = '/files/speech.mp3'

const folder = (name: string, daysAgo: number, children: Draft[]): Draft => ({ name, type: 'dir', daysAgo, children, content: `${children.length}个文件` })
const picture = (name: string, daysAgo: number, content: string, url = '/files/chat/floor-plan.svg'): Draft => ({ name, type: 'picture', daysAgo, content, url })
const audio = (name: string, daysAgo: number, content: string): Draft => ({ name, type: 'audio', daysAgo, content, url: speech })

/** A text file, at an address that can't be guessed. It begins with a byte order mark, so that programs read it as UTF-8. */
function doc(name: string, daysAgo: number, content: string, lines: string[], more: Partial<LibraryNode> = {}): Draft {
  const fileId = newId()
  uploads.set(`${fileId}/${name}`, { type: 'text/plain', body: Buffer.from(`\uFEFF${[name.replace(/\.\w+$/, ''), '', ...lines].join('\n')}\n`) })
  return { name, type: 'doc', daysAgo, content, url: uploadUrl(`${fileId}/${encodeURIComponent(name)}`), text: lines.join('\n'), ...more }
}

const weekdays = Array.from({ length: 40 }, (_, at) => at + 1).filter(daysAgo => new Date(morning - daysAgo * DAY).getUTCDay() % 6)

const drafts: Draft[] = [
  folder('项目介绍', 2, [
    doc('项目价值点.txt', 2, '地段、配套、产品三方面的讲解要点', ['一、地段：步行八分钟到地铁6号线江湾站，二十五分钟到市中心。', '二、配套：对口云栖实验小学，北侧为云栖公园。', '三、产品：南北通透，得房率约82%，全屋三玻两腔窗。']),
    picture('区位交通图.svg', 5, '地铁、学校与公园的位置', '/files/library/location.svg'),
    picture('总平面图.svg', 9, '10栋楼与中心水景', '/files/library/site.svg'),
    { name: '沙盘区讲解实拍.mp4', type: 'video', daysAgo: 12, content: '站位与讲解动线参考', url: '/files/camera.mp4' },
  ]),
  folder('户型资料', 3, [
    folder('高层', 3, [
      folder('108㎡三房', 3, [picture('108㎡三房户型图.svg', 3, '1、2、3号楼中间套'), doc('108㎡三房讲解.txt', 4, '首次置业客户常问的五点', ['客厅带阳台，三个房间朝南。', '厨房为U形操作台，可放双开门冰箱。'])]),
      picture('128㎡四房户型图.svg', 6, '1、2、3号楼边套'),
    ]),
    folder('洋房', 14, [picture('143㎡四房户型图.svg', 14, '8至11号楼')]),
  ]),
  folder('销售培训', 1, [
    folder('晨会录音', 1, weekdays.slice(0, 25).map(daysAgo => audio(`晨会录音 ${fromDate(morning - daysAgo * DAY, 'MM-dd')}.mp3`, daysAgo, '销售一组'))),
    audio('优秀接待案例：改善客户.mp3', 8, '陈婉清，从学区需求讲到四房户型'),
    doc('接待流程.txt', 20, '从迎接到送别的八个步骤', ['1. 迎接并自我介绍', '2. 了解来意与购房目的', '3. 沙盘讲解', '4. 户型推荐', '5. 样板间带看', '6. 价格测算', '7. 约定下次见面', '8. 送别并记录']),
  ]),
  folder('活动物料', 30, []),
  doc('购房答疑手册.txt', 1, '贷款、学区、交付三类常见问题', ['问：首付最低多少？', '答：以银行当月政策为准，请勿承诺利率。', '', '问：什么时候交付？', '答：合同约定为明年年底，精装交付。'], { source: 2 }),
  doc('杭州公积金贷款政策.txt', 4, '额度与缴存年限的要求', ['额度与连续缴存时间有关，具体以公积金中心公布的为准。'], { source: 1 }),
  { name: '价格表模板.xlsx', type: 'other', daysAgo: 7, content: '仅供电脑端填写' },
  doc('竞品对比（未审核）.txt', 10, '含未经核实的价格', ['未经审核'], { risk: 'RISK' }),
  doc('一期交付标准.txt', 40, '已由二期标准代替', ['已作废'], { state: 'RECYCLED' }),
]

export const library: LibraryNode[] = []

function addNodes(drafts: Draft[], parent: string): void {
  for (const { daysAgo, children = [], ...draft } of drafts) {
    const id = String(9001 + library.length)
    const updateTime = morning - daysAgo * DAY + library.length * 37 % 540 * MINUTE
    library.push({ id, parent, updateTime, estateId: '501', content: '', url: '', text: '', state: 'NORMAL', risk: 'NORMAL', source: 0, ...draft })
    addNodes(children, id)
  }
}
addNodes(drafts, '0')

export const shares = [{ id: 'yunqi-plans', folderId: library.find(({ name }) => name === '户型资料')!.id, sharer: '陈婉清' }]

/** The files that each user has opened last, the newest first. */
const opened = new Map<string, string[]>()
const firstOpened = library.filter(({ name }) => /^(?:项目价值点|区位|优秀)/.test(name)).map(({ id }) => id)
export const openedBy = (userId: string) => opened.get(userId) ?? firstOpened
export function addOpened(userId: string, id: string): void {
  const others = openedBy(userId).filter(other => other !== id)
  opened.set(userId, [id, ...others].slice(0, 10))
}

/** Whether a file is in a folder or in one of its subfolders. */
export function isBelow(id: string, folderId: string): boolean {
  const parent = library.find(node => node.id === id)?.parent
  return parent !== undefined && (parent === folderId || isBelow(parent, folderId))
}
