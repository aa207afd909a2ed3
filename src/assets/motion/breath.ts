import { disc, drawing } from './draw'

const circle = { shape: disc(126), stroke: { color: '#D63F3F', width: 4 }, position: [81, 81] as [number, number] }

/** Somebody is being received: a pulse spreads from the circle around their face. */
export default drawing({ width: 162, height: 162, rate: 8, frames: 9 }, [
  circle,
  { ...circle, scale: { steps: [[2, [100, 100]], [8, [124, 124]]] }, opacity: { steps: [[2, 100], [8, 0]] } },
])
