import type { Place } from './place'
import { emit } from '@/kit/events'
import { beforeJump, beforeReturn, fetchPage, navigate, pageStack, waitHere } from '@/kit/pages'
import { logFailure } from '../utils/log'
import { renewMenus } from './login'
import { notePlace } from './place'
import { appEvents } from './project'
import { agree, enterWorkspace, returnTo, whenSettled } from './workspace'

/** Where the pages beneath are at home, and how many they are, for each page that was opened in another project. */
const left: { place: Place, beneath: number }[] = []

beforeJump(({ kind }) => {
  if (kind === 'relaunch')
    left.length = 0
})

/** Whoever stands on such a page again is where it is at home. */
function goBack(): void {
  const over = left.findIndex(({ beneath }) => beneath >= pageStack().length)
  if (over >= 0)
    returnTo(left.splice(over)[0]!.place)
}
beforeReturn(goBack)

/**
 * Opens a page in another project, unless that refuses the user, or they do not wait for it. The pages beneath stay
 * where they are at home: whoever goes back to them is there again. Only a tab, which closes them, stays in the new project.
 */
export async function openElsewhere(tenantId: string, estateId: string, address: string, query: object): Promise<void> {
  const isAwaited = waitHere()
  // Nobody moves for a page that cannot open.
  if (!await fetchPage(address))
    return
  await agree()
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
