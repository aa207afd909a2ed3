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
