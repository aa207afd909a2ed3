import man from '@/assets/faces/man.svg?no-inline'
import neutral from '@/assets/faces/neutral.svg?no-inline'
import woman from '@/assets/faces/woman.svg?no-inline'

const faces = [neutral, man, woman]

/** The picture for a person who has none. 1: man, 2: woman. */
export const defaultFace = (gender: unknown) => faces[Number(gender)] ?? neutral
