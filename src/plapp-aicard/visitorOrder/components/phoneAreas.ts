/** How the user enters a phone number: in full, or only its first and last digits. */
export interface PhoneWay { label: string, phonePrefix: number, phoneSuffix: number }

export interface PhoneArea {
  label: string
  phoneLength: number
  /** Matches a full number. */
  regex: RegExp
  internationalAreaCode: string
  ways: PhoneWay[]
}

const whole: PhoneWay = { label: '全号', phonePrefix: 0, phoneSuffix: 0 }
const mainlandWays = [whole, { label: '前三后四', phonePrefix: 3, phoneSuffix: 4 }, { label: '前三后五', phonePrefix: 3, phoneSuffix: 5 }]
const otherWays = [whole, { label: '后四位', phonePrefix: 0, phoneSuffix: 4 }, { label: '后五位', phonePrefix: 0, phoneSuffix: 5 }]

export const areas: [PhoneArea, ...PhoneArea[]] = [
  { label: '中国大陆', phoneLength: 11, regex: /^1\d{10}$/, internationalAreaCode: '0086', ways: mainlandWays },
  { label: '中国台湾', phoneLength: 9, regex: /^9\d{8}$/, internationalAreaCode: '00886', ways: otherWays },
  { label: '中国澳门', phoneLength: 8, regex: /^6\d{7}$/, internationalAreaCode: '00853', ways: otherWays },
  { label: '中国香港', phoneLength: 8, regex: /^[569]\d{7}$/, internationalAreaCode: '00852', ways: otherWays },
]

/** How many digits the user has to type. */
export const digitsOf = ({ phoneLength }: PhoneArea, { phonePrefix, phoneSuffix }: PhoneWay) => phonePrefix + phoneSuffix || phoneLength

/** The number, with "*" for its hidden digits. `digits`: the typed digits. */
export function maskPhone(digits: string, { phoneLength }: PhoneArea, { phonePrefix, phoneSuffix }: PhoneWay): string {
  if (!phoneSuffix)
    return digits
  const hidden = '*'.repeat(phoneLength - phonePrefix - phoneSuffix)
  return digits.slice(0, phonePrefix) + hidden + digits.slice(-phoneSuffix)
}

export function isPhone(digits: string, area: PhoneArea, way: PhoneWay): boolean {
  if (!way.phoneSuffix || digits.length === area.phoneLength)
    return area.regex.test(digits)
  return digits.length === digitsOf(area, way) && (area !== areas[0] || digits.startsWith('1'))
}

/** The digits that the user has typed or pasted. A copied message may also contain a time or a house's number: then only the phone number in it counts. */
export function readDigits(text: string, area: PhoneArea, way: PhoneWay): string {
  // A number that was copied may begin with the country's code.
  const localNumber = text.replace(`+${Number(area.internationalAreaCode)}`, '')
  const numbers = localNumber.replace(/(\d)(?:[ -]|\*+)(?=\d{4,5}\b)/g, '$1').match(/\d+/g)
  // The digits of a time must not take the place of those that a masked number hides.
  const masked = localNumber.match(/\d+ ?[*x]+ ?\d+/i)?.[0]
  return numbers?.find(digits => isPhone(digits, area, way)) ?? (masked ?? localNumber).replace(/\D/g, '').slice(0, area.phoneLength)
}

interface PhoneEnds { phonePrefix: string, phoneSuffix: string }

/** The digits by which the server searches for customers with this number. */
export function phoneEnds(phone: string, area: PhoneArea, { phonePrefix, phoneSuffix }: PhoneWay): PhoneEnds {
  const [first, last] = phoneSuffix ? [phonePrefix, phoneSuffix] : [area === areas[0] ? 3 : 0, 4]
  return { phonePrefix: phone.slice(0, first), phoneSuffix: phone.slice(-last) }
}
