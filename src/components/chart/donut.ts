import type { ChartOption, Datum } from './option'
import { grid, ink, note, palette } from './colours'
import { tip } from './option'

export interface DonutLook {
  /** Inner and outer, in px or in % of what fits. */
  radius: [number | string, number | string]
  /** The second line of the labels, `{d}` being the share in %. Without it there are none. */
  share?: string
  /** A tap on a slice tells its figures. */
  tips?: boolean
}

export function donut(slices: Datum[], { radius, share, tips = false }: DonutLook): ChartOption {
  // Nothing but zeros would be drawn as equal parts.
  const hasFigures = slices.some(({ value }) => value)
  return {
    tooltip: { ...tip, show: tips, formatter: '{b}:{c}<br/>占比{d}%' },
    series: {
      type: 'pie',
      radius,
      color: palette,
      // A long name gives way to its figure.
      data: hasFigures ? slices.map(slice => ({ ...slice, label: { ellipsis: `…:${slice.value}` } })) : [],
      emptyCircleStyle: { color: grid },
      itemStyle: { borderColor: '#fff', borderWidth: 1 },
      emphasis: { scaleSize: 4 },
      label: {
        show: Boolean(share),
        alignTo: 'edge',
        edgeDistance: 0,
        minMargin: 10,
        formatter: `{name|{b}:{c}}\n{share|${share}}`,
        // With a width of its own the share is never cut.
        rich: { name: { fontSize: 10, lineHeight: 18, color: ink }, share: { fontSize: 10, lineHeight: 18, color: note, width: '100%' } },
      },
      labelLine: { length: 5, length2: 0, maxSurfaceAngle: 80, lineStyle: { color: grid } },
      // The line runs on between the two lines of the label, to the edge.
      labelLayout: ({ labelRect, labelLinePoints: points }) => {
        const isLeft = points && points[2]![0]! < points[0]![0]!
        return points ? { labelLinePoints: [points[0]!, points[1]!, [labelRect.x + (isLeft ? 0 : labelRect.width), points[2]![1]!]] } : {}
      },
    },
  }
}
