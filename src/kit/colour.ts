/** The value of a colour in `style.css`, as #rrggbb. For charts and animations, which cannot read CSS variables. */
export function colourOf(token: string): string {
  const pen = document.createElement('canvas').getContext('2d')!
  pen.fillStyle = getComputedStyle(document.documentElement).getPropertyValue(`--color-${token}`)
  return pen.fillStyle
}
