import ts from 'typescript'

/** A place in an answer, and what is wrong there; nothing where it is as its type says. */
export type Finding = [place: string, fault?: string]

const { Any, Unknown, Null, NonPrimitive, Object: Structure, StringLike, NumberLike, BooleanLike } = ts.TypeFlags
const kinds: Record<string, ts.TypeFlags> = { string: StringLike, number: NumberLike, boolean: BooleanLike }

/** The app reads every time as China's, whatever zone stands behind it. */
const OTHER_ZONE = /^\d{4}-\d\d-\d\dT[\d:.]+(?:Z|[+-](?!08)[\d:]+)$/

const partsOf = (type: ts.Type): ts.Type[] => type.isUnionOrIntersection() ? type.types.flatMap(partsOf) : [type]
/** A text can have fields, too, which tell the ids of different systems apart. */
const isObject = (type: ts.Type) => partsOf(type).every(({ flags }) => flags & (NonPrimitive | Structure))
const faultsIn = (findings: Finding[]) => findings.filter(([, fault]) => fault).length

/** Compares a value with its type, place by place. Fields that the type doesn't have are ignored. */
export function compareWithType(checker: ts.TypeChecker, value: unknown, type: ts.Type, place = 'data'): Finding[] {
  // An answer that nobody reads has the type null.
  if (type.flags & (Any | Unknown | Null))
    return [[place]]
  const wanted = checker.getNonNullableType(type)
  if (value === undefined)
    return [wanted === type ? [place, 'missing or null'] : [place]]
  const mismatch = (found: string): Finding[] => [[place, `${found} instead of ${checker.typeToString(wanted, undefined, ts.TypeFormatFlags.InTypeAlias)}`]]

  if (typeof value !== 'object') {
    if (OTHER_ZONE.test(String(value)))
      return [[place, 'a time with another zone than China\'s']]
    const alike = partsOf(wanted).filter(({ flags }) => flags & kinds[typeof value]!)
    if (alike.some(part => !part.isLiteral() || part.value === value))
      return [[place]]
    return mismatch(alike.length ? JSON.stringify(value) : typeof value)
  }

  const isList = Array.isArray(value)
  const choices = wanted.isUnion() ? wanted.types : [wanted]
  const readings = choices.filter(choice => isObject(choice) && checker.isArrayLikeType(choice) === isList).map((choice) => {
    const fields = new Map(isList ? [] : checker.getPropertiesOfType(choice).map(field => [field.name, checker.getTypeOfSymbol(field)]))
    const others = checker.getIndexTypeOfType(choice, isList ? ts.IndexKind.Number : ts.IndexKind.String)
    const unnamed = others ? Object.entries(value!).filter(([name]) => !fields.has(name)) : []
    return [
      ...Array.from(fields, ([name, type]) => compareWithType(checker, (value as any)[name], type, `${place}.${name}`)),
      ...unnamed.map(([, part]) => compareWithType(checker, part, others!, `${place}[]`)),
    ].flat()
  })
  // Of several types, it is the one that fits best.
  const [best] = readings.sort((a, b) => faultsIn(a) - faultsIn(b))
  return best ? [[place], ...best] : mismatch(isList ? 'list' : 'object')
}
