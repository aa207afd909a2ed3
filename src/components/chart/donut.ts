import type { ChartOption, Datum } from './option'
import { gridColour, inkColour, noteColour, palette } from './colours'
import { tooltipStyle } from './option'

export interface DonutLook {
  /** The inner and the outer radius, in px or in % of the largest radius that fits. */
  radius: [number | string, number | string]
  /** The second line of each label; `{d}` is replaced by the share in %. Without it, the slices have no labels. */
  share?: string
  /** A tap on a slice shows its figures. */
  tips?: boolean
}

export function getDonutOption(data: Datum[], { radius, share, tips = false }: DonutLook): ChartOption {
  const slices = data.map(slice => ({ ...slice, value: Number(slice.value) || 0 }))
  // If all values are 0, no slices are drawn: the library would draw equal ones.
  const total = slices.reduce((sum, { value }) => sum + value, 0)
  /** The library rounds its shares so that they add up to 100: equal values could then have different shares. */
  const rateOf = ({ value, rate }: Datum) => String(rate ?? Math.round(1000 * value / total) / 10)
  return {
    tooltip: { ...tooltipStyle, show: tips },
    series: {
      type: 'pie',
      radius,
      color: palette,
      // A long name is cut, so that the value behind it can be read.
      data: total
        ? slices.map(slice => ({
            ...slice,
            label: { ellipsis: `…:${slice.value}`, formatter: `{name|{b}:{c}}\n{share|${share?.replace('{d}', rateOf(slice))}}` },
            tooltip: { formatter: `{b}:{c}<br/>占比${rateOf(slice)}%` },
          }))
        : [],
      emptyCircleStyle: { color: gridColour },
      itemStyle: { borderColor: '#fff', borderWidth: 1 },
      emphasis: { scaleSize: 4 },
      label: {
        show: Boolean(share),
        alignTo: 'edge',
        edgeDistance: 0,
        minMargin: 10,
        // With a width of its own the share is never cut.
        rich: { name: { fontSize: 10, lineHeight: 18, color: inkColour }, share: { fontSize: 10, lineHeight: 18, color: noteColour, width: '100%' } },
      },
      labelLine: { length: 5, length2: 0, maxSurfaceAngle: 80, lineStyle: { color: gridColour } },
      // Extends the line to the edge, between the two text lines of the label.
      labelLayout: ({ labelRect, labelLinePoints: points }) => {
        const isLeft = points && points[2]![0]! < points[0]![0]!
        return points ? { labelLinePoints: [points[0]!, points[1]!, [labelRect.x + (isLeft ? 0 : labelRect.width), points[2]![1]!]] } : {}
      },
    },
  }
}
