import type { AppContext, Component, ComponentPublicInstance } from 'vue'
import type { OpenPage } from './page'
import { h, nextTick, onBeforeUnmount, onErrorCaptured, onUpdated, provide, ref, render } from 'vue'
import { reportError } from '../events'
import { pageKey, runHook } from './page'

/** Shown in place of a page, or of a part of a page, that could not be drawn. Both get the prop `onAgain`, and `page` also gets `path`. */
export interface StandIns { page: Component, part: Component }

/** Where an error happened, as Vue reports it: in words during development, as a number in a build. Errors in event handlers are not listed, because they do not damage the page. */
const partFailed = /runtime-[01]$|^(?:setup|render) function$/
const treeBroken = /runtime-15$|^component update$/

/** True once a part of this component could not be drawn. The rest of the page stays: without this function, a failed update would replace the whole page. */
export function useDrawFailure() {
  const failed = ref(false)
  onErrorCaptured((error, _, info) => {
    if (!partFailed.test(info) && !treeBroken.test(info))
      return
    console.error(error)
    reportError(error)
    failed.value = true
    return false
  })
  return failed
}

/**
 * Draws a page into its own Vue tree, and returns a function that removes the page. A tree that has failed in the
 * middle of an update can be neither changed nor removed, so the other pages must not be part of it.
 */
export function drawPage(page: OpenPage, container: HTMLElement, context: AppContext, standIns: StandIns): () => void {
  const { attempt, failed } = page
  const retry = () => redrawPage(page, false)
  const fail = () => !failed && attempt === page.attempt && redrawPage(page, true)
  const root = h({
    setup() {
      provide(pageKey, page)
      onErrorCaptured((_, part, info) => {
        if (treeBroken.test(info) || (partFailed.test(info) && part?.$.type === page.component))
          fail()
        else if (part && partFailed.test(info))
          nextTick(() => showStandIn(part))
      })
      return () => failed ? h(standIns.page, { path: page.path, onAgain: retry }) : h(page.component)
    },
  })
  root.appContext = context
  const replacedParts = new WeakSet<ComponentPublicInstance>()

  /** Shows a stand-in right after the part that could not be drawn. It disappears when the part shows something again, or when the part itself is removed. */
  function showStandIn(part: ComponentPublicInstance): void {
    if (replacedParts.has(part))
      return
    replacedParts.add(part)
    const holder = document.createElement('div')
    part.$el?.after(holder)
    render(h(standIns.part, { onAgain: retry }), holder)
    const removeStandIn = () => {
      holder.remove()
      replacedParts.delete(part)
    }
    onUpdated(() => part.$el?.textContent && removeStandIn(), part.$)
    onBeforeUnmount(removeStandIn, part.$)
  }

  try {
    render(root, container)
  }
  catch (error) {
    console.error(error)
    fail()
  }
  return () => {
    try {
      render(null, container)
    }
    catch {
      // Vue cannot remove a broken tree. It disappears with the frame of its page.
    }
  }
}

/** Draws the page again, in a new frame. Unless it has failed, its hooks run as if the user had just opened it. */
async function redrawPage(page: OpenPage, failed: boolean): Promise<void> {
  page.failed = failed
  page.attempt++
  await nextTick()
  if (failed)
    return
  runHook(page, 'load')
  if (page.shown)
    runHook(page, 'show')
  runHook(page, 'ready')
}
