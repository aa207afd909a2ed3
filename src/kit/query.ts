export type Query = Record<string, string>

/** What a page reads from its query, by the path of the page. `src/pageQueries.ts` adds the pages that are opened from the most places. */
export interface PageQueries {}
/** The address holds every value as text, so the caller may give values of any type. */
export type QueryFor<Address> = Address extends keyof PageQueries ? { [Name in keyof PageQueries[Address]]: unknown } : object

/** Lists are joined by commas, and objects become JSON. */
function valueText(value: unknown): string {
  if (Array.isArray(value))
    return value.map(valueText).join(',')
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

function toQuery(data: object = {}): Query {
  const entries = Object.entries(data).filter(([, value]) => value !== undefined && value !== null)
  return Object.fromEntries(entries.map(([name, value]) => [name, valueText(value)]))
}

/** Returns a text with an invalid "%" unchanged, because links can come from anywhere. */
export function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  }
  catch {
    return text
  }
}

export function readQuery(text: string): Query {
  const pairs = text.split('&').filter(Boolean).map((pair) => {
    const at = pair.indexOf('=')
    return at < 0 ? [decode(pair), ''] : [decode(pair.slice(0, at)), decode(pair.slice(at + 1))]
  })
  return Object.fromEntries(pairs)
}

export function toQueryString(data?: object): string {
  return Object.entries(toQuery(data)).map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(value)}`).join('&')
}

/** Adds a query to an address, which may already have one. */
export function withQuery<Address extends string>(address: Address, data?: QueryFor<Address>): string {
  const text = toQueryString(data)
  return text ? `${address}${address.includes('?') ? '&' : '?'}${text}` : address
}

export function splitAddress(address: string): { path: string, query: Query } {
  const at = address.indexOf('?')
  return at < 0 ? { path: address, query: {} } : { path: address.slice(0, at), query: readQuery(address.slice(at + 1)) }
}
