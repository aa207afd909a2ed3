import { describe, expect, it, vi } from 'vitest'
import { getDonutOption } from './donut'
import { getLineOption, getMultiLineOption } from './line'
import { axisAt, getRadarOption, nameLines } from './radar'

vi.mock('@/kit/colour', () => ({ colourOf: (token: string) => token }))

describe('donut', () => {
  const drawn = (...values: number[]) => {
    const { series } = getDonutOption(values.map(value => ({ name: '有录音', value })), { radius: [45, 75] })
    return (series as { data: unknown[] }).data.length
  }

  it('draws no parts when all values are 0', () => {
    expect([drawn(3, 0), drawn(0, 0), drawn()]).toEqual([2, 0, 0])
  })

  it('treats a missing value as 0, and reads numbers sent as text', () => {
    const { series } = getDonutOption([{ name: '自住', value: '12' }, { name: '投资', value: '12' }, { name: '学区' }] as never, { radius: [45, 75], share: '占比{d}%' })
    const labels = (series as { data: { label: { formatter: string } }[] }).data.map(({ label }) => label.formatter)
    expect(labels.map(label => label.match(/占比.*%/)![0])).toEqual(['占比50%', '占比50%', '占比0%'])
  })

  it('shows equal shares for equal values, but prefers a share sent by the server', () => {
    const { series } = getDonutOption([{ name: '自住', value: 1 }, { name: '投资', value: 1 }, { name: '学区', value: 1, rate: 43.8 }], { radius: [45, 75], share: '占比{d}%' })
    const labels = (series as { data: { label: { formatter: string } }[] }).data.map(({ label }) => label.formatter)
    expect(labels.map(label => label.match(/占比.*%/)![0])).toEqual(['占比33.3%', '占比33.3%', '占比43.8%'])
  })
})

describe('line', () => {
  it('labels every point of 14, and every third of 30', () => {
    const skipped = (count: number) => (getLineOption(Array.from({ length: count }, (_, at) => ({ name: `${at}`, value: at }))).xAxis as { axisLabel: { interval: number } }).axisLabel.interval
    expect([skipped(14), skipped(30)]).toEqual([0, 2])
  })

  it('draws the points of a line that lacks values', () => {
    const { series } = getMultiLineOption(['周一', '周二', '周三'], [{ name: '客户数', values: [3, 0, 2] }, { name: '转化率', values: [40, undefined, 50] }])
    expect((series as { showSymbol: boolean }[]).map(({ showSymbol }) => showSymbol)).toEqual([false, true])
  })
})

describe('radar', () => {
  it('draws the last series in the main colour, the others in grey', () => {
    const { series } = getRadarOption([{ value: [1] }, { value: [2] }, { value: [3] }], [{ name: '区域价值' }])
    const colours = (series as { data: { lineStyle: { color: string } }[] }).data.map(({ lineStyle }) => lineStyle.color)
    expect(colours).toEqual(['off', 'off', 'brand'])
  })

  it.each([
    ['no name', undefined, ''],
    ['a short name', '区域价值', '区域价值'],
    ['a long name', '介绍项目的整体规划与未来发展前景说明', '介绍项目的整\n体规划与未来发展前景'],
  ])('writes %s in two lines at most', (_, name, lines) => expect(nameLines(name)).toBe(lines))

  it.each([
    [0, -80, 6, 0],
    [-10, -80, 6, 0],
    [60, -40, 6, 1],
    [0, 5, 6, 3],
    [-60, -40, 6, 5],
    [0, 80, 1, 0],
  ])('a tap at %i, %i selects the nearest axis (of %i)', (x, y, count, index) => expect(axisAt(x, y, count)).toBe(index))
})
