import DOMPurify from 'dompurify'

const ALLOWED_TAGS = 'a b blockquote br code del div em font h1 h2 h3 h4 h5 h6 hr i img li ol p pre s source span strong sub sup table tbody td tfoot th thead tr u ul video'.split(' ')
const ALLOWED_ATTR = 'align alt class color colspan controls data-src height href poster rowspan src start style title type width'.split(' ')
/** Allows only the schemes http and https. The rest of the pattern allows plain values such as "100%". */
const ALLOWED_URI_REGEXP = /^(?:https?:|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i

/** All HTML from servers, models and users must pass through this function before a page shows it. */
export function sanitize(html: string) {
  return DOMPurify.sanitize(html, {
    ALLOWED_TAGS,
    ALLOWED_ATTR,
    ALLOWED_URI_REGEXP,
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  })
}
