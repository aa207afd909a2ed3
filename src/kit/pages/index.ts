export type { PageSettings } from './page'
export { closeOnBack, onBackPress, onHide, onLoad, onReady, onShow, onUnload, useOpener, usePageFrame, usePageShown, usePageTitle, useQuery, watchPageHooks } from './page'
export { afterJump, back, beforeJump, definePages, navigate, pageStack, redirect, relaunch } from './stack'
