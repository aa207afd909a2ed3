/** For a press on a field whose value is replaced rather than changed: what is typed takes its place. A second press places the caret. */
export function selectAllOnFocus({ currentTarget }: Event): void {
  const field = currentTarget as HTMLInputElement
  if (field !== document.activeElement)
    field.addEventListener('click', () => field.select(), { once: true })
}
