/** A Wi-Fi that can be sent to badges. */
export interface Network { name: string, password: string }

const SIGNS = '\'!@?._-#%^*~,:"><()'
const allowed = `[A-Za-z\\d${SIGNS.replace('-', '\\-').replace('^', '\\^')}]`
const nameRule = new RegExp(`^${allowed}{1,32}$`)
const passwordRule = new RegExp(`^(?:${allowed}{8,64})?$`)

export const trimmed = ({ name, password }: Network): Network => ({ name: name.trim(), password: password.trim() })

/** The message for the user if a badge would refuse this network, else an empty text. An open network has no password. */
export function networkProblem({ name, password }: Network): string {
  if (!name)
    return '请输入WIFI名称'
  if (!nameRule.test(name))
    return `名称仅支持1-32位英文、数字及部分字符${SIGNS}`
  return passwordRule.test(password) ? '' : `密码仅支持8-64位英文、数字及部分字符${SIGNS}`
}
