export interface Mention { userID: string, nick: string }

/** The picked members whose "@name" is still in the text, and not only as the beginning of a longer name. */
export function stillMentioned(text: string, picked: Mention[]): Mention[] {
  return picked.filter(({ nick }) => {
    const longer = picked.filter(other => other.nick !== nick && other.nick.startsWith(nick))
    return longer.reduce((rest, other) => rest.replaceAll(`@${other.nick}`, ''), text).includes(`@${nick}`)
  })
}

/** Cuts a text at the first mention of each name; every second piece is a mention. */
export function splitAtMentions(text: string, nicks: string[]): string[] {
  return [...nicks].sort((a, b) => b.length - a.length).reduce((pieces, nick) => {
    const at = pieces.findIndex((piece, index) => index % 2 === 0 && piece.includes(`@${nick}`))
    if (!nick || at < 0)
      return pieces
    const start = pieces[at]!.indexOf(`@${nick}`)
    const end = start + nick.length + 1
    return pieces.flatMap((piece, index) => index === at ? [piece.slice(0, start), `@${nick}`, piece.slice(end)] : piece)
  }, [text])
}
