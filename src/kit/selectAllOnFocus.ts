/** For fields whose value users mostly replace. The first press selects the whole value, so that typing replaces it. A second press places the caret. */
export function selectAllOnFocus({ currentTarget }: Event): void {
  const field = currentTarget as HTMLInputElement
  if (field !== document.activeElement)
    field.addEventListener('click', () => field.select(), { once: true })
}
