import type { MonthReport } from '@/api/analytics'
import { percentText } from './figure'

/** Plain text, or a word such as "上升5%", which the screen shows in colour. */
export type Piece = string | { rises: boolean, text: string }
export interface Line {
  title?: string
  pieces: Piece[]
  /** An explanation of the line. */
  note?: string
  /** An entry of the list whose title is above. */
  entry?: true
}
export interface Section { title: string, lines: Line[] }

const trendPiece = (rises: boolean, rate = 0): Piece => ({ rises, text: `${rises ? '上升' : '下降'}${rate}%` })
const names = (rows: { speechName: string }[] = []) => rows.map(({ speechName }) => speechName).join('、')

function toListLines<Row>(title: string, rows: Row[] | undefined, text: (row: Row) => string): Line[] {
  return rows?.length ? [{ title, pieces: [] }, ...rows.map((row): Line => ({ pieces: [text(row)], entry: true }))] : []
}

/** The report in sentences, to be shown and shared. If the server leaves out a part, its section is empty. */
export function reportSections(report: MonthReport, month: number): Section[] {
  const { business, customerManager, teamManager, saleManager, riskManager } = report
  const { deal, visit } = business ?? {}
  const { visitTotal = 0, dayVisit = 0 } = visit ?? {}
  const { pointList, intent } = customerManager ?? {}
  const { allRisk = 0, effectiveRisk = 0, invalidRisk = 0 } = riskManager?.riskStat ?? {}
  const { num = 0, effectiveVisit = 0, invalidVisit = 0 } = riskManager?.specialVisitStat ?? {}

  const rateLine = (title: string, key: 'saleRate' | 'demandRate', note?: string): Line => {
    const { rate = 0, yoyRate, trend = 'gt', variance = 0 } = saleManager![key] ?? {}
    return { title, pieces: [`${rate}%，相对上月`, trendPiece(trend === 'gt', yoyRate), `，方差值${variance}`], note }
  }
  const people = {
    tallCoverRateList: '录音覆盖率前三',
    lowCoverRateList: '录音覆盖率后三',
    tallPerfectRateList: '盘客完善率前三',
    lowPerfectRateList: '盘客完善率后三',
  }
  const peopleLines = (key: keyof typeof people) =>
    toListLines(`${month}月${people[key]}：`, teamManager?.[key], ({ userName, rate }) => `${userName}：${percentText(rate)}`)

  return [
    {
      title: '业务',
      lines: [
        ...deal ? [{ pieces: [`${month}月本月到访转认购率：${percentText(deal.dealRate)}，相对上月`, trendPiece(deal.trend === 'gt', deal.rate)] }] : [],
        ...visit
          ? [{ pieces: [
              `${month}月累计到访${visitTotal}组，日均到访${dayVisit}组，相比上月`,
              trendPiece(visit.dayTrend === 'gt', visit.dayRate),
              `；复访率${percentText(visit.againVisitRate)}，相比上月`,
              trendPiece(visit.againTrend === 'gt', visit.againRate),
            ] }]
          : [],
      ],
    },
    {
      title: '客户管理',
      lines: [
        ...toListLines(`${month}月客户抗性点 TOP3：`, pointList, ({ pointName, rate }) => `${pointName}：${percentText(rate)}`),
        ...toListLines(`${month}月客户意向差异：`, intent && [intent], ({ aiIntent = 0, checkIntentEq = 0, differenceIntentEq = 0, rate }) =>
          `AI提取到${aiIntent}位客户的意向等级，其中${checkIntentEq}个销售顾问复核意向等级一致，${differenceIntentEq}个销售顾问复核意向等级有差异，差异率${percentText(rate)}`),
      ],
    },
    {
      title: '团队管理',
      lines: Object.keys(people).flatMap(key => peopleLines(key as keyof typeof people)),
    },
    {
      title: '销讲管理',
      lines: saleManager
        ? [
            rateLine(`${month}月销讲执行率：`, 'saleRate'),
            rateLine(`${month}月挖需率：`, 'demandRate', '（方差值超过1为异常，越大代表该项目顾问表现差异越大）'),
            { title: `${month}月卖点执行率后三：`, pieces: [names(saleManager.sellPointList)] },
          ]
        : [],
    },
    {
      title: '风控管理',
      lines: riskManager
        ? [
            { title: `${month}月触发风控：`, pieces: [`共${allRisk}条，其中有效风控${effectiveRisk}条，待复核风控${invalidRisk}条`] },
            { title: `${month}月触发最多的风控点：`, pieces: [names(riskManager.riskRank)] },
            { title: `${month}月特殊来访：`, pieces: [`共${num}组，其中有效客户${effectiveVisit}组，无效客户${invalidVisit}组`] },
          ]
        : [],
    },
  ]
}

function lineText({ title = '', pieces, note = '' }: Line): string {
  const words = pieces.map(piece => typeof piece === 'string' ? piece : piece.text)
  return [title, ...words, note].join('')
}

export function reportText(heading: string, sections: Section[]): string {
  const sectionText = ({ title, lines }: Section) => lines.length ? [title, ...lines.map(lineText)].join('\n') : ''
  return [heading, ...sections.map(sectionText)].join('\n\n')
}
