export { useDrawFailure } from './ownTree'
export type { PageSettings } from './page'
export { closeOnBack, onBackPress, onHide, onLoad, onReturn, onShow, onUnload, useOpener, usePageFrame, usePageShown, useQuery, watchPageHooks } from './page'
export { afterJump, afterOpening, back, beforeJump, beforeReturn, definePages, fetchAhead, navigate, pageStack, redirect, relaunch, stay, useOnTop, waitForPage, waitHere, whileHere } from './stack'
