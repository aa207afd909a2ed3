import { expect, it } from 'vitest'
import { splitIntoPages } from './exportPdf'

it.each([
  ['only if it is too long', 1421, [], [0, 1421]],
  ['of full length if it has no parts', 3000, [], [0, 1421, 2842, 3000]],
  ['between two parts', 3000, [300, 900, 1300, 2600, 2700], [0, 1300, 2700, 3000]],
  ['through a part that would leave half a page empty', 2000, [400, 1900], [0, 1421, 2000]],
  ['between the lines of a part that would leave a fifth of a page empty', 2800, [1137, 2700], [0, 1400, 2800], [1137, 1400]],
  ['between the lines of a part that is longer than a page', 3000, [400], [0, 1400, 2800, 3000], [700, 1400, 2100, 2800]],
])('cuts a sheet into pages %s', (_, height, ends, edges, gaps = []) =>
  expect(splitIntoPages(1000, height, ends, gaps)).toEqual(edges.slice(1).map((to, at) => ({ from: edges[at], to }))))
