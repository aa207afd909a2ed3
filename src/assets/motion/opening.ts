import { disc, drawing } from './draw'

/** A meeting begins: a ring of light runs through the head of the page. */
export default drawing({ width: 103, height: 40, rate: 60, frames: 264 }, [0, 1, 2, 3, 4].map((at) => {
  const start = at * 22
  return {
    shape: disc(8),
    fill: ['#0C5EFF', '#4A87FF', '#33D1C9', '#8D4EDA', '#F9CC45'][at],
    position: { steps: [[start, [12, 20]], [start + 88, [91, 20]], [start + 176, [12, 20]]] },
    scale: { steps: [[start, [60, 60]], [start + 44, [130, 130]], [start + 88, [60, 60]], [start + 132, [130, 130]], [start + 176, [60, 60]]] },
    opacity: { steps: [[0, 30], [132, 100], [264, 30]] },
  }
}))
