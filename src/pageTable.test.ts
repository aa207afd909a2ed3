import { readdirSync, readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { pageTable } from './pageTable'

const paths = Object.keys(pageTable)
const filesIn = (folder: string) => readdirSync(folder, { recursive: true, encoding: 'utf8' }).map(file => `${folder}/${file.replaceAll('\\', '/')}`)

it('has a row for each page, and a page for each row', () => {
  const pages = filesIn('src').flatMap(file => /^src(\/(?:pages|pl-base\/pages|plapp-\w+)\/(?!.*\bcomponents\/).*)\.vue$/.exec(file)?.[1] ?? [])
  expect(paths.toSorted()).toEqual(pages.sort())
})

it('contains every page path that the code uses', () => {
  const texts = [...filesIn('src'), ...filesIn('server')].filter(file => /(?<!\.test)\.(?:ts|vue)$/.test(file))
  // Some texts contain only the folder of a page, or the code adds the end of the path later.
  const strangers = texts.flatMap(file => Array.from(readFileSync(file, 'utf8').matchAll(/['"`](\/(?:pages|pl-base\/pages|plapp-\w+)\/[\w/-]+)(['"`?]?)/g))
    .filter(([, path, end]) => !paths.includes(path!) && !paths.some(pagePath => pagePath.startsWith(end ? `${path}/` : path!)))
    .map(([, path]) => `${file}: ${path}`))
  expect(strangers).toEqual([])
})
