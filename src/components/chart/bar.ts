import type { ChartOption, Datum } from './option'
import { axes } from './axes'
import { inkColour, palette } from './colours'

/** Each bar has its name below it: from 8 bars on upright, because slanted names would overlap. */
export function getBarOption(data: Datum[]): ChartOption {
  return {
    ...axes(data.map(({ name }) => name), { axisLabel: { interval: 0, rotate: data.length > 7 ? 90 : 20 } }),
    color: palette,
    series: {
      type: 'bar',
      data: data.map(({ value }) => value),
      barWidth: '20%',
      barMaxWidth: 24,
      itemStyle: { borderRadius: [2, 2, 0, 0] },
      // Above, not inside: most figures are wider than their bar.
      label: { show: true, position: 'top', fontSize: 10, color: inkColour },
    },
  }
}
