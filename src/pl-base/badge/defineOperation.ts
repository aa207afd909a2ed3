import type { Command } from './commands'
import { logFailure } from '../utils/log'
import { sendCommand } from './connection'

/** A `code` of 200 is a success, as a number or as text. After a failure, `data` is only a placeholder. */
export interface Result<T = unknown> { code: number | string, data: T, msg: string }

export const isDone = ({ code }: { code: number | string }) => String(code) === '200'
export const done = <T>(data: T, msg = 'success'): Result<T> => ({ code: 200, data, msg })

const kinds = ['ftr', 'minglue']
let kind = 'ftr'

/** Chooses the kind of badge for all later operations: "ftr" is the badge of this app's maker, "minglue" that of a partner. */
export async function setBleEntity(type = 'ftr'): Promise<Result<string>> {
  kind = type || 'ftr'
  return kinds.includes(type) ? done(type) : { code: 500, data: type, msg: '工牌类型错误' }
}

interface Rule {
  /** The only kind of badge that supports this operation. */
  only?: 'ftr' | 'minglue'
  unsupported?: string
  failed: string
  /** Returned after a failure. */
  data: unknown
}

/** The operation never rejects: an error becomes a result, too. */
export function defineOperation<In extends unknown[], Out>({ only, unsupported = '', failed, data }: Rule, run: (...input: In) => Promise<Result<Out>>) {
  return async (...input: In): Promise<Result<Out>> => {
    const failure = { code: '-1', data: data as Out }
    if (only && only !== kind)
      return { ...failure, msg: unsupported }
    try {
      return await run(...input)
    }
    catch (error) {
      logFailure(`badge: ${failed}`, error)
      return { ...failure, msg: failed }
    }
  }
}

/** Defines an operation that sends one command. `pick` chooses which part of the answer the operation returns. */
export function defineCommand<Out, In extends unknown[] = []>(command: Command, rule: Rule, pick = (answer: any): Out => answer) {
  return defineOperation(rule, async (...[body]: In) => {
    const { outcome, data } = await sendCommand(command, body)
    return outcome ? { code: outcome, data: rule.data as Out, msg: rule.failed } : done(pick(data))
  })
}
