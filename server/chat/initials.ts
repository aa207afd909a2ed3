const LETTERS = 'ABCDEFGHJKLMNOPQRSTWXYZ'
/** For each letter, the first character in pinyin order. */
const FIRST = '阿八嚓咑妸发旮铪讥咔垃妈拏噢妑七呥仨他屲夕丫帀'

const { compare } = new Intl.Collator('zh-CN-u-co-pinyin')

/** The letter under which an index lists a name; "#" if no letter fits. */
export function initialOf(name: string): string {
  const first = name.trim().charAt(0).toUpperCase()
  if (/[A-Z]/.test(first))
    return first
  if (!/\p{Script=Han}/u.test(first))
    return '#'
  return LETTERS[[...FIRST].findLastIndex(character => compare(character, first) <= 0)] ?? '#'
}
