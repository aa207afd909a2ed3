import type { Place } from './place'
import { emit } from '@/kit/events'
import { beforeJump, beforeReturn, navigate, pageStack, waitForPage, waitHere } from '@/kit/pages'
import { logFailure } from '../utils/log'
import { renewMenus } from './login'
import { notePlace } from './place'
import { appEvents } from './project'
import { enterWorkspace, returnToProject, whenInSync, whenSettled } from './workspace'

/** For each page that was opened in another project: the project of the pages beneath it, and how many pages these are. */
const left: { place: Place, beneath: number }[] = []

beforeJump(({ kind }) => {
  if (kind === 'relaunch')
    left.length = 0
})

/** When the user comes back to the pages beneath, the app returns to their project. */
function goBack(): void {
  const over = left.findIndex(({ beneath }) => beneath >= pageStack().length)
  if (over >= 0)
    returnToProject(left.splice(over)[0]!.place)
}
beforeReturn(goBack)

/**
 * Opens a page in another project, unless that project refuses the user or the user no longer waits for it. The pages beneath
 * still belong to the earlier project, and the app returns to it when the user goes back to them. If the user taps a tab instead,
 * those pages close, and the app stays in the new project.
 */
export async function openElsewhere(tenantId: string, estateId: string, address: string, query: object): Promise<void> {
  const isAwaited = waitHere()
  // The app does not change the project for a page that cannot open.
  if (!await waitForPage(address))
    return
  await whenInSync()
  await whenSettled()
  if (!isAwaited())
    return
  const place = notePlace()
  const look = () => renewMenus(estateId).catch(error => logFailure('menus', error)).then(() => true)
  if (!await enterWorkspace({ tenantId, estateIds: [estateId] }, look))
    return
  emit(appEvents.quietSwitchEstate, { type: 1 })
  left.push({ place, beneath: pageStack().length })
  await navigate(address, query).catch((error) => {
    goBack()
    throw error
  })
}
