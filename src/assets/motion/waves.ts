import { brand, drawing } from './draw'

const [WIDTH, HEIGHT] = [240, 60]

/** One length more than the picture, so that it can flow by one length and start again unseen. */
function wave(length: number, swing: number) {
  const tops = Array.from({ length: 2 * (WIDTH / length + 1) + 1 }, (_, at) => [at * length / 2, at % 2 ? swing : -swing])
  const handle = length * 0.18
  return { ty: 'sh', ks: { a: 0, k: { c: false, v: tops, i: tops.map(() => [-handle, 0]), o: tops.map(() => [handle, 0]) } } }
}

const waves = [[120, 20, 2, 100], [80, 14, 2, 60], [60, 8, 1, 40]] as const

/** Sound is being taken or played. */
export default drawing({ width: WIDTH, height: HEIGHT, rate: 30, frames: 48 }, waves.map(([length, swing, width, opacity]) => ({
  shape: wave(length, swing),
  stroke: { color: brand, width },
  position: { steps: [[0, [0, HEIGHT / 2]], [48, [-length, HEIGHT / 2]]], even: true },
  opacity,
})))
