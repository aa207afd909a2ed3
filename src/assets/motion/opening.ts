import { brand, disc, drawing } from './draw'

const small: [number, number] = [60, 60]
const large: [number, number] = [130, 130]

/** A meeting begins: a ring of light runs through the head of the page. */
export default drawing({ width: 103, height: 40, rate: 60, frames: 264 }, [0, 1, 2, 3, 4].map((at) => {
  const start = at * 22
  return {
    shape: disc(8),
    fill: [brand, '#4A87FF', '#33D1C9', '#8D4EDA', '#F9CC45'][at],
    position: { steps: [[start, [12, 20]], [start + 88, [91, 20]], [start + 176, [12, 20]]] },
    scale: { steps: [[start, small], [start + 44, large], [start + 88, small], [start + 132, large], [start + 176, small]] },
    opacity: { steps: [[0, 30], [132, 100], [264, 30]] },
  }
}))
