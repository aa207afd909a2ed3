import type { ChartOption } from './option'
import { gridColour, noteColour } from './colours'

const label = { color: noteColour, fontSize: 10, hideOverlap: true }
type NameAxis = Extract<ChartOption['xAxis'], { type?: 'category' }>

/** Names on the x axis, figures on the y axis. Their labels lie within the box. */
export function axes(names: string[], { axisLabel, ...foot }: NameAxis = {}): Pick<ChartOption, 'grid' | 'xAxis' | 'yAxis'> {
  return {
    grid: { left: 0, right: 8, top: 16, bottom: 0, outerBoundsMode: 'same' },
    xAxis: { type: 'category', data: names, axisTick: { show: false }, axisLine: { lineStyle: { color: gridColour } }, axisLabel: { ...label, ...axisLabel }, ...foot },
    yAxis: { type: 'value', axisLabel: { ...label, formatter: String }, splitLine: { lineStyle: { color: gridColour, type: 'dashed' } } },
  }
}
