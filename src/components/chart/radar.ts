import type { ChartOption } from './option'
import { chosenColour, otherColour, ringColour } from './colours'

export interface RadarAxis {
  name: string
  max?: number
  /** Shown under the name. Without it, `value` is shown there in percent. */
  subName?: string
  value?: number | string
  commentCount?: number
  /** The last level: it has no further details to open. */
  isLastLevel?: boolean
}
export interface RadarSeries { name?: string, value: number[] }

export const RADIUS = 81

/** The last series is the chosen one; the others are drawn behind it for comparison. */
export function getRadarOption(series: RadarSeries[], axes: RadarAxis[]): ChartOption {
  const line = { lineStyle: { color: ringColour } }
  return {
    radar: {
      radius: RADIUS,
      shape: 'circle',
      clockwise: true,
      splitNumber: 4,
      indicator: axes.map(({ max = 100 }) => ({ min: 0, max })),
      axisName: { show: false },
      axisLine: line,
      splitLine: line,
      splitArea: { show: false },
    },
    series: {
      type: 'radar',
      silent: true,
      symbolSize: 6,
      data: series.map(({ value }, at) => {
        const isChosen = at === series.length - 1
        const color = isChosen ? chosenColour : otherColour
        return {
          value,
          symbol: value.length ? 'circle' : 'none',
          itemStyle: { color: '#fff', borderColor: color, borderWidth: 1 },
          lineStyle: { color, width: 2, opacity: 0.6 },
          areaStyle: isChosen ? { color, opacity: 0.16 } : undefined,
        }
      }),
    },
  }
}

/** At most two lines: six characters, then ten. */
export const nameLines = (name = '') => [name.slice(0, 6), name.slice(6, 16)].filter(Boolean).join('\n')

/** The axis nearest to a tap; `x` and `y` count from the centre. Lines and dots are too small to be tapped. */
export function axisAt(x: number, y: number, count: number): number {
  const turn = Math.atan2(x, -y) / (2 * Math.PI)
  return (Math.round(turn * count) + count) % count
}
