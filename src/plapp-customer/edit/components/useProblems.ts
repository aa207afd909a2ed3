import { toast } from '@/kit/feedback'
import { usePageFrame } from '@/kit/pages'

/** Returns a function that shows why a form can't be saved, and scrolls to the field with the problem. */
export function useProblems(): (problem: string) => void {
  // All open pages share one document, so the field is searched only on this page.
  const page = usePageFrame()
  return (problem) => {
    toast(problem)
    page.value?.querySelector(`[data-problem="${problem}"]`)?.scrollIntoView({ block: 'center' })
  }
}
