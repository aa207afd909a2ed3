export { useDrawFailure } from './drawPage'
export type { PageSettings } from './page'
export { closeOnBack, onBackPress, onHide, onLoad, onReturn, onShow, onUnload, useOpener, usePageFrame, usePageShown, useQuery, watchPageHooks } from './page'
export { afterJump, back, beforeJump, beforeReturn, cancelOpening, definePages, navigate, pageStack, pathsBeneath, prefetchPage, redirect, relaunch, trackTopPage, useOnTop, waitForJumps, waitForPage, whileHere } from './stack'
