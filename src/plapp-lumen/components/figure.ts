export interface Figure {
  /** Null or undefined: nothing was measured. */
  value?: number | null
  unit?: string
  /** In percent. */
  share?: number | null
}

export function figureText({ value, unit = '', share }: Figure): string {
  if (value == null)
    return '暂无数据'
  return share == null ? `${value}${unit}` : `${value}/${share}%`
}

export const percentText = (rate?: number | null) => figureText({ value: rate, unit: '%' })
