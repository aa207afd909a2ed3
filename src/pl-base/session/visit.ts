import type { Place } from './place'
import { emit } from '@/kit/events'
import { beforeJump, beforeReturn, navigate, pageStack } from '@/kit/pages'
import { whenQuiet } from '../http/core'
import { logFailure } from '../utils/log'
import { getToken } from '../utils/storage'
import { agree, doubt } from './agreement'
import { renewMenus } from './login'
import { notePlace, restorePlace } from './place'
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
  restorePlace(place)
  doubt()
  agree()
}

/**
 * Opens a page in another project, unless that refuses the user. The pages beneath stay where they are at
 * home: whoever goes back to them is there again. Only a tab, which closes them, stays in the new project.
 */
export async function openElsewhere(tenantId: string, estateId: string, address: string, query: object): Promise<void> {
  await whenQuiet()
  const place = notePlace()
  if (!await enterWorkspace({ tenantId, estateIds: [estateId] }))
    return
  emit(appEvents.quietSwitchEstate, { type: 1 })
  await renewMenus(estateId).catch(error => logFailure('menus', error))
  leaving = place
  await navigate(address, query).catch((error) => {
    leaving = undefined
    comeBack(place)
    throw error
  })
}
