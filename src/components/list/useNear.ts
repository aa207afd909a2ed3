import type { Ref } from 'vue'
import { onMounted, onUnmounted, ref } from 'vue'
import { findScrollArea } from '@/kit/scroll'

/** Whether an element is on the screen, or will be soon. */
export function useNear(element: Readonly<Ref<HTMLElement | null>>, margin = 400): Ref<boolean> {
  const near = ref(false)
  let observer: IntersectionObserver | undefined
  onMounted(() => {
    observer = new IntersectionObserver(entries => near.value = entries.at(-1)!.isIntersecting, { root: findScrollArea(element.value!), rootMargin: `${margin}px 0px` })
    observer.observe(element.value!)
  })
  onUnmounted(() => observer?.disconnect())
  return near
}
