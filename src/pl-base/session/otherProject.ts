import type { WorkspaceSnapshot } from './workspaceSnapshot'
import { emit } from '@/kit/events'
import { beforeJump, beforeReturn, navigate, pageStack, trackTopPage, waitForPage } from '@/kit/pages'
import { logFailure } from '../utils/log'
import { refreshMenus } from './login'
import { appEvents } from './project'
import { enterWorkspace, returnToProject, whenInSync, whenSettled } from './workspace'
import { takeSnapshot } from './workspaceSnapshot'

/** For each page that was opened in another project: the project of the pages beneath it, and how many pages these are. */
const returnPoints: { snapshot: WorkspaceSnapshot, beneath: number }[] = []

beforeJump(({ kind }) => {
  if (kind === 'relaunch')
    returnPoints.length = 0
})

/** When the user comes back to the pages beneath, the app returns to their project. */
function restoreProject(): void {
  const over = returnPoints.findIndex(({ beneath }) => beneath >= pageStack().length)
  if (over >= 0)
    returnToProject(returnPoints.splice(over)[0]!.snapshot)
}
beforeReturn(restoreProject)

/**
 * Opens a page in another project, unless that project refuses the user or the user no longer waits for it. The pages beneath
 * still belong to the earlier project, and the app returns to it when the user goes back to them. If the user taps a tab instead,
 * those pages close, and the app stays in the new project.
 */
export async function openInOtherProject(tenantId: string, estateId: string, address: string, query: object): Promise<void> {
  const isAwaited = trackTopPage()
  // The app does not change the project for a page that cannot open.
  if (!await waitForPage(address))
    return
  await whenInSync()
  await whenSettled()
  if (!isAwaited())
    return
  const snapshot = takeSnapshot()
  const loadMenus = () => refreshMenus(estateId).catch(error => logFailure('menus', error)).then(() => true)
  if (!await enterWorkspace({ tenantId, estateIds: [estateId] }, loadMenus))
    return
  emit(appEvents.quietSwitchEstate, { type: 1 })
  returnPoints.push({ snapshot, beneath: pageStack().length })
  await navigate(address, query).catch((error) => {
    restoreProject()
    throw error
  })
}
