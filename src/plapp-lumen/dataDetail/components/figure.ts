export interface Figure {
  /** None: nothing was measured. */
  value?: number | null
  unit?: string
  /** In percent. */
  share?: number
}

export function figureText({ value, unit = '', share }: Figure): string {
  if (value == null)
    return '暂无数据'
  return share === undefined ? `${value}${unit}` : `${value}/${share}%`
}
