import { ahead, putClockAhead } from './clock'

putClockAhead(ahead)
