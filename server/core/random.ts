/**
 * Puts a list into a random order. The demo's people and figures depend on how many random numbers were drawn before them.
 * `sort(() => random() - 0.5)` draws more or fewer in another version of Node, so this function draws as many as `sort` did when the demo was made.
 */
function shuffle<T>(list: readonly T[], comesFirst: () => boolean): T[] {
  const [done, others] = [list.slice(0, 1), list.slice(1)]
  if (!others.length)
    return done
  const falls = comesFirst()
  do
    done[falls ? 'unshift' : 'push'](others.shift()!)
  while (others.length && comesFirst() === falls)
  for (const item of others) {
    let [from, to] = [0, done.length]
    while (from < to) {
      const middle = from + to >> 1
      if (comesFirst())
        to = middle
      else
        from = middle + 1
    }
    done.splice(from, 0, item)
  }
  return done
}

/** Random numbers that are the same at each start, so that the demo's facts are the same, too. */
export function createRandom(seed: number) {
  function next(): number {
    seed = seed + 0x6D2B79F5 | 0
    let t = Math.imul(seed ^ seed >>> 15, 1 | seed)
    t = t + Math.imul(t ^ t >>> 7, 61 | t) ^ t
    return ((t ^ t >>> 14) >>> 0) / 4294967296
  }
  const randomInt = (from: number, to: number) => from + Math.floor(next() * (to - from + 1))
  return {
    /** A whole number from `from` to `to`, both included. */
    randomInt,
    randomBool: (share: number) => next() < share,
    randomItem: <T>(list: readonly T[]) => list[randomInt(0, list.length - 1)]!,
    randomItems: <T>(list: readonly T[], count: number) => shuffle(list, () => next() < 0.5).slice(0, count),
  }
}
