import type { Component } from 'vue'
import { markRaw, nextTick, shallowReactive } from 'vue'

/** Components that are shown above all pages, such as the menu and the QR scanner. Each is loaded at its first use, and stays until the app ends. */
export const overlays = shallowReactive<Component[]>([])

/** Returns a function that loads the component and adds it to `overlays`. It does so once; after a failed download, the next call tries again. */
export function defineOverlay(load: () => Promise<{ default: Component }>): () => Promise<void> {
  let mounted: Promise<void> | undefined
  async function mount() {
    overlays.push(markRaw((await load()).default))
    await nextTick()
  }
  return () => mounted ??= mount().catch((error) => {
    mounted = undefined
    throw error
  })
}
