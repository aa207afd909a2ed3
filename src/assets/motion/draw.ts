import { colourOf } from '@/kit/colour'

type Steps<T> = [frame: number, value: T][]
/** Stands still, or eases from step to step. `even`: at one speed, as a loop that turns or flows needs it. */
type Moving<T> = T | { steps: Steps<T>, even?: boolean }

interface Layer {
  shape: object
  fill?: string
  stroke?: { color: string, width: number }
  position: Moving<[number, number]>
  /** In %. */
  scale?: Moving<[number, number]>
  /** In %. */
  opacity?: Moving<number>
  /** In degrees. */
  turn?: Moving<number>
  /** Parts of the format beyond fill and stroke. */
  more?: object[]
}

const soft = { i: { x: [0.6], y: [1] }, o: { x: [0.4], y: [0] } }
const straight = { i: { x: [1], y: [1] }, o: { x: [0], y: [0] } }

function track<T extends number | number[]>(value: Moving<T>) {
  if (typeof value === 'number' || Array.isArray(value))
    return { a: 0, k: value }
  const { steps, even } = value as { steps: Steps<T>, even?: boolean }
  return { a: 1, k: steps.map(([t, s]) => ({ t, s: [s].flat(), ...even ? straight : soft })) }
}

export const brand = colourOf('brand')
/** Red, green and blue, each up to 1. */
export const rgb = (hex: string) => [1, 3, 5].map(at => Number.parseInt(hex.slice(at, at + 2), 16) / 255)
const full = { a: 0, k: 100 }

export const disc = (size: number) => ({ ty: 'el', p: { a: 0, k: [0, 0] }, s: { a: 0, k: [size, size] } })

interface Film { width: number, height: number, rate: number, first?: number, frames: number }

/** A looping drawing in the format that the player reads; the first layer lies on top. */
export function drawing({ width, height, rate, first = 0, frames }: Film, layers: Layer[]) {
  return {
    v: '5.7.1',
    w: width,
    h: height,
    fr: rate,
    ip: first,
    op: frames,
    assets: [],
    layers: layers.map(({ shape, fill, stroke, position, scale = [100, 100], opacity = 100, turn = 0, more = [] }, at) => ({
      ty: 4,
      ind: at + 1,
      ip: 0,
      op: frames,
      st: 0,
      ks: { p: track(position), s: track(scale), o: track(opacity), a: { a: 0, k: [0, 0] }, r: track(turn) },
      shapes: [
        shape,
        ...fill ? [{ ty: 'fl', c: { a: 0, k: rgb(fill) }, o: full }] : [],
        ...stroke ? [{ ty: 'st', c: { a: 0, k: rgb(stroke.color) }, o: full, w: { a: 0, k: stroke.width }, lc: 2, lj: 2 }] : [],
        ...more,
      ],
    })),
  }
}
