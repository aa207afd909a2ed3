import { brand, disc, drawing } from './draw'

/** Something is being thought about, or loaded: three dots hop in turn. */
export default drawing({ width: 120, height: 40, rate: 30, frames: 36 }, [0, 1, 2].map((at) => {
  const [x, start] = [36 + at * 24, at * 6]
  return {
    shape: disc(12),
    fill: brand,
    position: { steps: [[start, [x, 24]], [start + 8, [x, 14]], [start + 16, [x, 24]]] },
    opacity: { steps: [[start, 40], [start + 8, 100], [start + 16, 40]] },
  }
}))
