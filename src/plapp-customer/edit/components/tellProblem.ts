import { toast } from '@/kit/feedback'

/** Brings the field that it is about into sight. */
export function tellProblem(problem: string): void {
  toast(problem)
  document.querySelector(`[data-problem="${problem}"]`)?.scrollIntoView({ block: 'center' })
}
