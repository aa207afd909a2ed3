import type { Component } from 'vue'
import { markRaw, nextTick, shallowReactive } from 'vue'

/** What hangs over all pages for as long as the app runs; each comes with its first use. */
export const overlays = shallowReactive<Component[]>([])

/** Gives a function that puts the component there, once, and resolves when it stands there. What could not be fetched is fetched anew the next time. */
export function overlay(load: () => Promise<{ default: Component }>): () => Promise<void> {
  let placed: Promise<void> | undefined
  async function place() {
    overlays.push(markRaw((await load()).default))
    await nextTick()
  }
  return () => placed ??= place().catch((error) => {
    placed = undefined
    throw error
  })
}
