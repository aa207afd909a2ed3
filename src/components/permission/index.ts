import { onPermissionPrompt } from '@/kit/permissionPrompts'

const explain = () => import('./explain')

/** Says why the app needs something before the system asks, and how to allow it after a refusal for good. */
export function explainPrompts(): void {
  let explained: Promise<void> | undefined
  onPermissionPrompt({
    asking: name => void (explained = explain().then(({ asking }) => asking(name))),
    answered: async (name, answer) => {
      // Where the system no longer asks, the answer comes before the notice stands there.
      await explained
      await (await explain()).answered(name, answer)
    },
  })
}
