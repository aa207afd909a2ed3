import { uploadMedia } from '@/api/chat'
import { changes, reads } from '../../core/writes'
import { startReception } from '../cards'

export default [
  changes(uploadMedia, { file: new File(['x'], 'a.png', { type: 'image/png' }) }, { open: 'anyone' }),
]

export const reading = reads(startReception)
