import type { LocalFile } from './files'
import { copy } from './device'
import { isNative } from './native'
import { ignoreSecondTap } from './taps'

const loadPhoneFiles = () => import('./phoneFiles')

/** The kinds of files that open in a new browser tab. An HTML file would run there with the rights of this app, so it is downloaded instead. */
const OPENS_IN_TAB = /^(?:application\/pdf|text\/plain|image\/(?:jpeg|png|gif|webp)|(?:audio|video)\/.+)$/

/** Opens a file in the phone's viewer. A browser shows the file in a new tab, or downloads it. */
export async function openFile(file: LocalFile): Promise<void> {
  if (isNative)
    await (await loadPhoneFiles()).open(file)
  else if (!OPENS_IN_TAB.test(file.type) || !window.open(file.url, '_blank'))
    saveInBrowser(file)
}

export function saveInBrowser({ url, name }: LocalFile): void {
  Object.assign(document.createElement('a'), { href: url, download: name }).click()
}

/** Shares a text in a WeChat chat or through the system's share sheet; a browser without a share sheet copies it. Also "done" when the user closes the sheet without choosing. */
export async function shareText(text: string, to: 'system' | 'wechat' = 'system'): Promise<'done' | 'copied' | 'failed'> {
  ignoreSecondTap()
  try {
    if (isNative && to === 'wechat')
      return await (await loadPhoneFiles()).sendToWechat(text) ? 'done' : 'failed'
    if (!isNative && !navigator.share)
      return await copy(text) ? 'copied' : 'failed'
    await (isNative ? (await import('@capacitor/share')).Share : navigator).share({ text })
    return 'done'
  }
  catch (error) {
    return /cancel|abort/i.test(String(error)) ? 'done' : 'failed'
  }
}

async function shareInBrowser(file: LocalFile): Promise<boolean> {
  const files = [new File([await file.slice(0, file.size)], file.name, { type: file.type })]
  const able = Boolean(navigator.canShare?.({ files }))
  if (able)
    await navigator.share({ files })
  return able
}

export interface WebPage { url: string, title: string, text: string }

async function sharePage(page: WebPage): Promise<boolean> {
  if (isNative)
    return (await loadPhoneFiles()).sendToWechat(page)
  const able = 'share' in navigator
  if (able)
    await navigator.share(page)
  return able
}

/** Shares a file through the system's share sheet, or a web page in a WeChat chat. Also "done" when the user closes either without choosing. */
export async function share(what: { to: 'system', file: LocalFile } | { to: 'wechat', page: WebPage }): Promise<'done' | 'missing' | 'failed'> {
  ignoreSecondTap()
  try {
    const done = what.to === 'wechat' ? sharePage(what.page) : isNative ? (await loadPhoneFiles()).share(what.file) : shareInBrowser(what.file)
    return await done ? 'done' : 'missing'
  }
  catch (error) {
    return /cancel|abort/i.test(String(error)) ? 'done' : 'failed'
  }
}
