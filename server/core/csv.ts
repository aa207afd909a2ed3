/** Spreadsheets would run a text that begins like this as a formula. */
const asText = (cell: string) => /^[=+\-@\t\r]/.test(cell) ? `'${cell}` : cell

/** A CSV file. It begins with a byte order mark, so that spreadsheets show Chinese text correctly. */
export function createCsv(rows: (string | number)[][]): Blob {
  const lines = rows.map(row => row.map(cell => `"${asText(String(cell)).replaceAll('"', '""')}"`).join(','))
  return new Blob([`\uFEFF${lines.join('\r\n')}`])
}
