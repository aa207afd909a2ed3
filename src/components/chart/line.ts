import type { ChartOption, Datum } from './option'
import { axes } from './axes'
import { gridColour, inkColour, palette } from './colours'
import { tooltipStyle } from './option'

export interface Line { name: string, values: (number | undefined)[] }

/** Several lines over the same names; a tap shows the figures. If a line lacks values, its points are drawn, too: a single value between two gaps is no line. */
export function getMultiLineOption(names: string[], list: Line[]): ChartOption {
  return {
    ...axes(names, { boundaryGap: false, splitLine: { show: true, lineStyle: { color: gridColour } } }),
    color: palette,
    tooltip: { ...tooltipStyle, trigger: 'axis', axisPointer: { lineStyle: { color: gridColour, type: 'solid' } } },
    series: list.map(({ name, values }) => ({ type: 'line', name, data: values, showSymbol: values.length === 1 || values.includes(undefined), showAllSymbol: true, lineStyle: { width: 1.5 } })),
  }
}

/** One line, with the figures at its points. From 15 points on, not every point has its name on the x axis. */
export function getLineOption(points: Datum[]): ChartOption {
  return {
    ...axes(points.map(({ name }) => name), { boundaryGap: false, axisLabel: { interval: Math.floor(points.length / 15), rotate: 20 } }),
    color: palette,
    series: {
      type: 'line',
      data: points.map(({ value }) => value),
      lineStyle: { width: 1.5 },
      label: { show: true, position: 'bottom', fontSize: 10, color: inkColour },
      labelLayout: { hideOverlap: true },
    },
  }
}
