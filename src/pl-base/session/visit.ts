import type { Place } from './place'
import { emit } from '@/kit/events'
import { beforeJump, beforeReturn, fetchPage, navigate, pageStack, waitHere } from '@/kit/pages'
import { whenQuiet } from '../http/quiet'
import { logFailure } from '../utils/log'
import { getToken } from '../utils/storage'
import { agree, atRest, doubt } from './agreement'
import { renewMenus } from './login'
import { notePlace, stayAt } from './place'
import { appEvents } from './project'
import { enterWorkspace } from './workspace'

/** Where the pages beneath are at home, and how many they are, for each page that was opened in another project. */
const left: { place: Place, beneath: number }[] = []
let leaving: Place | undefined

beforeJump(({ kind }) => {
  if (kind === 'relaunch')
    left.length = 0
  if (kind === 'navigate' && leaving)
    left.push({ place: leaving, beneath: pageStack().length })
  leaving = undefined
})

beforeReturn(() => {
  const over = left.findIndex(({ beneath }) => beneath >= pageStack().length)
  if (over >= 0)
    comeBack(left.splice(over)[0]!.place)
})

/** At once in the app; whatever is asked of the server waits until it has followed. */
function comeBack(place: Place): void {
  if (!getToken())
    return
  stayAt(place)
  doubt()
  agree()
}

/**
 * Opens a page in another project, unless that refuses the user, or they do not wait for it. The pages beneath stay
 * where they are at home: whoever goes back to them is there again. Only a tab, which closes them, stays in the new project.
 */
export async function openElsewhere(tenantId: string, estateId: string, address: string, query: object): Promise<void> {
  const isAwaited = waitHere()
  // Nobody moves for a page that cannot open.
  if (!await fetchPage(address))
    return
  await whenQuiet()
  await atRest()
  if (!isAwaited())
    return
  const place = notePlace()
  const entered = await enterWorkspace({
    tenantId,
    estateIds: [estateId],
    suits: () => renewMenus(estateId).catch(error => logFailure('menus', error)).then(() => true),
  })
  if (!entered)
    return
  emit(appEvents.quietSwitchEstate, { type: 1 })
  leaving = place
  await navigate(address, query).catch((error) => {
    leaving = undefined
    comeBack(place)
    throw error
  })
}
