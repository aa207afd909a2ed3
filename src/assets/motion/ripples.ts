import { brand, disc, drawing, rgb } from './draw'

const SIZE = 512
const position: [number, number] = [SIZE / 2, SIZE / 2]
const tint = rgb(brand)

/** Swells out of the disc by a quarter and fades. */
function ring(start: number) {
  return {
    shape: disc(370),
    fill: brand,
    position,
    scale: { steps: [[start, [100, 100]], [start + 16, [125, 125]]] as [number, [number, number]][] },
    opacity: { steps: [[start, 30], [start + 16, 0]] as [number, number][] },
  }
}

/** Dots along half a circle, fading towards its end. */
const trail = [
  { ty: 'tm', s: { a: 0, k: 0 }, e: { a: 0, k: 50 }, o: { a: 0, k: 90 }, m: 1 },
  {
    ty: 'gs',
    t: 1,
    o: { a: 0, k: 100 },
    w: { a: 0, k: 19 },
    lc: 2,
    lj: 2,
    s: { a: 0, k: [-245, 0] },
    e: { a: 0, k: [245, 0] },
    g: { p: 3, k: { a: 0, k: [0, ...tint, 0.5, ...tint, 1, ...tint, 0, 1, 0.5, 0.5, 1, 0] } },
    d: [{ n: 'd', nm: 'dash', v: { a: 0, k: 0 } }, { n: 'g', nm: 'gap', v: { a: 0, k: 40 } }, { n: 'o', nm: 'offset', v: { a: 0, k: 0 } }],
  },
]

/** A reception is being recorded: rings spread from a disc, and a trail of dots circles it. */
export default drawing({ width: SIZE, height: SIZE, rate: 16, first: 12, frames: 60 }, [
  { shape: disc(370), fill: brand, position },
  ...[32, 22, 12].map(ring),
  { shape: disc(490), position, turn: { steps: [[12, 0], [60, 360]], even: true }, more: trail },
])
