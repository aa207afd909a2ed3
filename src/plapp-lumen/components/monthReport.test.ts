import { expect, it } from 'vitest'
import { reportSections, reportText } from './monthReport'

it('shows a missing trend as 下降 for deals and as 上升 for talk rates', () => {
  const sections = reportSections({
    business: { deal: { dealRate: 12, rate: 3 } },
    teamManager: { tallCoverRateList: [{ userName: '陈婉清', rate: null }] },
    saleManager: { saleRate: { rate: 68, yoyRate: 5, variance: 0.8 }, sellPointList: [{ speechName: '教育' }, { speechName: '交通' }] },
  }, 5)
  expect(reportText('江湾 2026年5月月报', sections)).toBe([
    '江湾 2026年5月月报',
    '业务\n5月本月到访转认购率：12%，相对上月下降3%',
    '',
    '团队管理\n5月录音覆盖率前三：\n陈婉清：暂无数据',
    '销讲管理\n5月销讲执行率：68%，相对上月上升5%，方差值0.8\n5月挖需率：0%，相对上月上升0%，方差值0（方差值超过1为异常，越大代表该项目顾问表现差异越大）\n5月卖点执行率后三：教育、交通',
    '',
  ].join('\n\n'))
})

it('writes each figure in its own place', () => {
  const sections = reportSections({
    business: { visit: { visitTotal: 124, dayVisit: 4, dayTrend: 'gt', dayRate: 7, againVisitRate: 31, againTrend: 'lt', againRate: 2 } },
    customerManager: { intent: { aiIntent: 40, checkIntentEq: 33, differenceIntentEq: 6, rate: 15 } },
    riskManager: { riskStat: { allRisk: 18, effectiveRisk: 11, invalidRisk: 5 }, riskRank: [{ speechName: '承诺升值' }], specialVisitStat: { num: 9, effectiveVisit: 8, invalidVisit: 1 } },
  }, 5)
  expect(reportText('月报', sections)).toBe([
    '月报',
    '业务\n5月累计到访124组，日均到访4组，相比上月上升7%；复访率31%，相比上月下降2%',
    '客户管理\n5月客户意向差异：\nAI提取到40位客户的意向等级，其中33个销售顾问复核意向等级一致，6个销售顾问复核意向等级有差异，差异率15%',
    '',
    '',
    '风控管理\n5月触发风控：共18条，其中有效风控11条，待复核风控5条\n5月触发最多的风控点：承诺升值\n5月特殊来访：共9组，其中有效客户8组，无效客户1组',
  ].join('\n\n'))
})
