import { colourOf } from '@/kit/colour'
import { drawing } from './draw'

const sheet = { ty: 'rc', p: { a: 0, k: [0, 0] }, s: { a: 0, k: [96, 120] }, r: { a: 0, k: 12 } }

/** Papers are gone through one after the other. */
export default drawing({ width: 800, height: 200, rate: 30, frames: 31 }, [0, 1, 2, 3, 4].map((at) => {
  const x = 160 + at * 120
  const start = at * 5
  const most = at % 2 ? 60 : 100
  return {
    shape: sheet,
    fill: colourOf('brand-line'),
    position: { steps: [[start, [x, 110]], [start + 5, [x, 84]], [start + 10, [x, 110]]] },
    opacity: { steps: [[start, 0.35 * most], [start + 5, most], [start + 10, 0.35 * most]] },
  }
}))
