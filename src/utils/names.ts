/** For narrow rows: a name of `from` characters or more is cut to the first `keep`. */
export function shortName(name = '', from = 5, keep = 3): string {
  const characters = [...name.trim()]
  return characters.length < from ? characters.join('') : `${characters.slice(0, keep).join('')}...`
}
