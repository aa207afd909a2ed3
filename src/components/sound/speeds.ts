/** A speed and its label. */
export interface Speed { key: number, val: string }

const speeds = (...rates: [number, string][]): Speed[] => rates.map(([key, val]) => ({ key, val }))

/** For most players. */
export const speedList = speeds([0.5, '0.5x'], [0.8, '0.8x'], [1, '1.0x'], [1.5, '1.5x'], [2, '2.0x'])
/** For players of a transcript or a script. */
export const transcriptSpeeds = speeds([2, '2.0x'], [1.5, '1.5x'], [1.25, '1.25x'], [1, '1.0x'], [0.8, '0.8x'], [0.5, '0.5x'])

export const speedText = (rate: number) => transcriptSpeeds.find(({ key }) => key === rate)?.val ?? `${rate}x`
