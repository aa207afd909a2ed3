/** For rows without room: a name of `from` characters or more keeps its first ones. */
export function shortName(name = '', from = 5, keep = 3): string {
  const characters = [...name.trim()]
  return characters.length < from ? characters.join('') : `${characters.slice(0, keep).join('')}...`
}
