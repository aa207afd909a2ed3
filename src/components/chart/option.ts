import type { BarSeriesOption, LineSeriesOption, PieSeriesOption, RadarSeriesOption } from 'echarts/charts'
import type { GridComponentOption, TooltipComponentOption } from 'echarts/components'
import type { ComposeOption } from 'echarts/core'
import { inkColour } from './colours'

type Series = BarSeriesOption | LineSeriesOption | PieSeriesOption | RadarSeriesOption
export type ChartOption = ComposeOption<Series | GridComponentOption | TooltipComponentOption>

/** `rate`: the share in percent, if the server sends it. */
export interface Datum { name: string, value: number, rate?: number }

/** The small box that a tap opens. It shows figures without separators. */
export const tooltipStyle: TooltipComponentOption = {
  confine: true,
  padding: [6, 8],
  borderWidth: 0,
  textStyle: { color: inkColour, fontSize: 12, lineHeight: 18 },
  extraCssText: 'box-shadow: var(--shadow-float)',
  valueFormatter: value => String(value ?? '-'),
}
