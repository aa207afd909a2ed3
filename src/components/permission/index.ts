import { onPrompt } from '@/kit/prompts'

const explain = () => import('./explain')

/** Says why the app needs something before the system asks, and how to allow it after a refusal for good. */
export function explainPrompts(): void {
  onPrompt({
    asking: async name => (await explain()).asking(name),
    answered: async (name, answer) => (await explain()).answered(name, answer),
  })
}
