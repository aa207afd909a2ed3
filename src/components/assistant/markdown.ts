import MarkdownIt from 'markdown-it'
import attributes from 'markdown-it-attrs'

/** Converts the assistant's answers to HTML. Raw HTML is allowed, because `sanitize` cleans the result. */
export const md = new MarkdownIt({ html: true, linkify: true, typographer: true, breaks: true }).use(attributes)

const CHINESE = /[\p{Script=Han}\u3000-\u303F\uFF00-\uFFEF]/u

/** Markdown expects a blank between punctuation and "**", but Chinese text has none: "**首付：**30万". */
md.inline.State = class extends md.inline.State {
  override scanDelims(start: number, canSplitWord: boolean) {
    const found = super.scanDelims(start, canSplitWord)
    const [before = ' ', after = ' '] = [this.src[start - 1], this.src[start + found.length]]
    // Masked phone numbers and sizes keep their stars: 138****1234, 3*4.
    if (/^\d\d$/.test(before + after))
      return { ...found, can_open: false, can_close: false }
    if (found.length !== 2 || this.src[start] !== '*' || !CHINESE.test(before + after))
      return found
    return { ...found, can_open: /[^\s，。、；：！？）》”]/.test(after), can_close: /\S/.test(before) }
  }
}

/** Items keep the numbers that they have in the answer. */
md.renderer.rules.list_item_open = (tokens, at) => `<li style="list-style-type: none;">${tokens[at]!.info ? `${tokens[at]!.info}. ` : '• '}`

md.renderer.rules.image = (tokens, at, _, __, renderer) => {
  const token = tokens[at]!
  const source = token.attrGet('src')
  if (!source)
    return ''
  token.attrs!.push(['data-src', source], ['width', '100%'], ['height', '100%'])
  return `<img${renderer.renderAttrs(token)}>`
}

/**
 * The markdown of an answer. It may be inside JSON text: in a block, or in a list of blocks.
 * Some of these JSON texts contain raw line breaks, which JSON does not allow.
 */
export function extractMarkdown(message: string): string {
  try {
    // A text without its closing quote also matches. Otherwise, the search would run to the end of the message again from every quote.
    const json = message.replace(/"(?:[^"\\]|\\[\s\S])*"?/g, text => text.replace(/[\n\r\t]/g, raw => JSON.stringify(raw).slice(1, -1)))
    const [block] = [JSON.parse(json)].flat()
    const content = block?.data?.content
    return typeof content === 'string' ? content : message
  }
  catch {
    return message
  }
}

const FOLDED_LINES = 15
const CHARACTERS_A_LINE = 22

/** Whether the message is shown folded. A line break counts for two characters more. */
export function isLong(text: string): boolean {
  const breaks = text.split('\n').length - 1
  return breaks + Math.floor((text.length + 2 * breaks) / CHARACTERS_A_LINE) >= FOLDED_LINES
}
