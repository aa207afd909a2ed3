const tables = import.meta.glob('../src/api/*.ts', { eager: true }) as Record<string, Record<string, any>>
const seen = new Map<string, string[]>()
for (const [file, table] of Object.entries(tables)) {
  for (const [name, e] of Object.entries(table)) {
    if (typeof e === 'function' && e.path && e.method) {
      const key = `${e.method} ${e.path}`
      seen.set(key, [...(seen.get(key) ?? []), `${file.split('/').pop()}:${name}`])
    }
  }
}
for (const [key, names] of seen) {
  if (names.length > 1)
    console.log(key, names.join(' '))
}
