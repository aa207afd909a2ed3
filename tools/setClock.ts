import { clockOffsetMs, shiftClock } from './clock'

shiftClock(clockOffsetMs)
