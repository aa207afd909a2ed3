import { reactive } from 'vue'
import { toast } from '@/kit/feedback'

/** A customer's id in another system; `trace` names the system. */
export interface CustomerMapping { trace: string, bid: string }

const keys: Record<string, string> = { dizev: 'DIZEV', zevovoz: 'AI_VOICE' }

/** One customer's ids in the systems that know them: "DIZEV", "AI_VOICE", and others by their own names. */
export function useCustomerIds() {
  const ids = reactive<Record<string, string>>({ DIZEV: '', AI_VOICE: '' })
  return {
    ids,
    read(mappings: CustomerMapping[] = []): void {
      mappings.forEach(({ trace, bid }) => ids[keys[trace] ?? trace] = bid)
    },
    /** Null for a customer that the system does not know; the text says so to the user. */
    idOr(key: string, text = ''): string | null {
      if (!ids[key] && text)
        toast(text)
      return ids[key] || null
    },
  }
}
