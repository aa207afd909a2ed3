import { emit } from '@/kit/events'
import { relaunch, useOnTop } from '@/kit/pages'
import { boardChanged } from '@/utils/eventNames'

/** Opens the board after it was changed, unless the user has closed this page meanwhile. */
export function useShowBoard(): () => Promise<void> {
  const onTop = useOnTop()
  return () => {
    emit(boardChanged)
    return onTop(() => relaunch('/plapp-lumen/index'))
  }
}
