/** A mainland mobile number. */
export const verifyPhone = (text: string) => /^1[3-9]\d{9}$/.test(text)

/** A resident identity number, in its form of 15 or of 18 characters. */
export function verifyIdentity(text: string): boolean {
  const day = '(?:0\\d|10|11|12)(?:[0-2]\\d|30|31)'
  return new RegExp(`^(?:[1-9]\\d{7}${day}\\d{3}|[1-9]\\d{5}[1-9]\\d{3}${day}\\d{3}[\\dX])$`).test(text)
}

/** 8 to 20 letters and digits, with a digit, a small and a capital letter. */
export const verifyPwd = (text: string) => /^(?=.*\d)(?=.*[a-z])(?=.*[A-Z])[a-zA-Z\d]{8,20}$/.test(text)

/** Removes spaces: users type them in phone numbers, and copy them together with codes. */
export const withoutBlanks = (text: string) => text.replace(/\s/g, '')
