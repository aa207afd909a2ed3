const LETTERS = 'ABCDEFGHJKLMNOPQRSTWXYZ'
/** For each letter, the first character in pinyin order. */
const FIRST = '阿八嚓咑妸发旮铪讥咔垃妈拏噢妑七呥仨他屲夕丫帀'
/** Characters that are read differently where they are a family name. */
const familyNames: Record<string, string> = { 曾: 'Z', 翟: 'Z', 查: 'Z', 单: 'S', 仇: 'Q', 解: 'X', 区: 'O' }

const { compare } = new Intl.Collator('zh-CN-u-co-pinyin')

/** The letter under which an index lists a name; "#" if no letter fits. */
export function initialOf(name: string): string {
  const first = name.trim().charAt(0).toUpperCase()
  if (/[A-Z]/.test(first))
    return first
  if (!/\p{Script=Han}/u.test(first))
    return '#'
  return familyNames[first] ?? LETTERS[[...FIRST].findLastIndex(character => compare(character, first) <= 0)] ?? '#'
}
