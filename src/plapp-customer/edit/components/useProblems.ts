import { toast } from '@/kit/feedback'
import { usePageFrame } from '@/kit/pages'

/** Says what keeps a form from being saved, and brings the field that it is about into sight. */
export function useProblems(): (problem: string) => void {
  // Open pages share one document: the field is sought on this one.
  const page = usePageFrame()
  return (problem) => {
    toast(problem)
    page.value?.querySelector(`[data-problem="${problem}"]`)?.scrollIntoView({ block: 'center' })
  }
}
