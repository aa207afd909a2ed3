/** Chance that falls the same way at each start, so that the facts are the same too. */
export function createChance(seed: number) {
  function next(): number {
    seed = seed + 0x6D2B79F5 | 0
    let t = Math.imul(seed ^ seed >>> 15, 1 | seed)
    t = t + Math.imul(t ^ t >>> 7, 61 | t) ^ t
    return ((t ^ t >>> 14) >>> 0) / 4294967296
  }
  const whole = (from: number, to: number) => from + Math.floor(next() * (to - from + 1))
  return {
    /** Both ends may come. */
    whole,
    happens: (share: number) => next() < share,
    one: <T>(list: readonly T[]) => list[whole(0, list.length - 1)]!,
    some: <T>(list: readonly T[], count: number) => [...list].sort(() => next() - 0.5).slice(0, count),
  }
}
