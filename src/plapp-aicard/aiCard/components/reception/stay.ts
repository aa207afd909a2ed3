/** The time between showing a page and leaving it. */
export function createStay() {
  let stays = 0
  return {
    /** Gives what the task gives, while the page is still there; otherwise what waits for it never goes on. */
    here<T>(task: Promise<T>): Promise<T> {
      const own = stays
      return new Promise(resolve => task.then(result => own === stays && resolve(result)))
    },
    end: () => void stays++,
  }
}

export type Stay = ReturnType<typeof createStay>
