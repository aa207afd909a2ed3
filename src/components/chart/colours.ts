import { colourOf } from '@/kit/colour'

/** The colours of all charts. The chart library needs values; it cannot read CSS classes. */
export const palette = ['#4A87FF', '#33D1C9', '#6B7481', '#C5CCD5', '#86E8DD', '#60C48A', '#9EE1B6', '#B7CFFF', '#8D4EDA', '#C396ED', '#F9CC45', '#FCE996']
export const colourAt = (index: number) => palette[index % palette.length]!

/** For visit stages, and for the ranges of a figure. */
export const stageColours = ['#0C5EFF', '#0FC6C2', '#F7BA1E', '#A871E3']

export const inkColour = colourOf('ink')
export const noteColour = '#6B7481'
export const gridColour = colourOf('line')
export const ringColour = '#EEEFF3'
export const chosenColour = colourOf('brand')
export const otherColour = colourOf('off')
