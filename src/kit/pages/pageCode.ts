import type { Component } from 'vue'
import type { PageSettings } from './page'
import { splitAddress } from '../query'

type Pages = Record<string, PageSettings>

let table: Pages = {}
let loadOthers: (() => Promise<Pages>) | undefined
/** The components of pages that were fetched before: importing them again would delay the page by a frame. */
const fetchedCode = new Map<string, Component>()

const pathOf = (address: string) => splitAddress(address).path
export const getFetchedCode = (address: string) => fetchedCode.get(pathOf(address))
export const settingsOf = (address: string) => Object.hasOwn(table, pathOf(address)) ? table[pathOf(address)] : undefined
export const firstPath = () => Object.keys(table)[0]!

/** `more` gives the pages that the start does not need. It is called when the first of them opens. */
export function registerPages(pages: Pages, more?: typeof loadOthers): void {
  table = pages
  loadOthers = more
}

/** Whether there may be a page with this address. Until the list of all pages is loaded, this is always true. */
export const mayExist = (address: string) => loadOthers !== undefined || settingsOf(address) !== undefined

export async function fetchCode(address: string): Promise<void> {
  if (loadOthers && !settingsOf(address)) {
    table = { ...await loadOthers(), ...table }
    loadOthers = undefined
  }
  const settings = settingsOf(address)
  if (!settings)
    throw new Error(`no page "${pathOf(address)}"`)
  fetchedCode.set(pathOf(address), await settings.load())
}
