import ts from 'typescript'

/** A place in an answer, and what is wrong there. Without `fault`, the value fits its type. */
export type Finding = [place: string, fault?: string]

const { Any, Unknown, Null, NonPrimitive, Object: Structure, StringLike, NumberLike, BooleanLike } = ts.TypeFlags
const kinds: Record<string, ts.TypeFlags> = { string: StringLike, number: NumberLike, boolean: BooleanLike }

/** Times with another zone than China's. The app ignores the zone, so it would show a wrong time. */
const OTHER_ZONE = /^\d{4}-\d\d-\d\dT[\d:.]+(?:Z|-[\d:]+|\+(?!08)[\d:]+)$/

const partsOf = (type: ts.Type): ts.Type[] => type.isUnionOrIntersection() ? type.types.flatMap(partsOf) : [type]
/** Some ids are typed as a text with a field, which tells the ids of different systems apart. They don't count as objects. */
const isObject = (type: ts.Type) => partsOf(type).every(({ flags }) => flags & (NonPrimitive | Structure))
const faultsIn = (findings: Finding[]) => findings.filter(([, fault]) => fault).length

/** Compares a value with its type, field by field. Fields that the type doesn't have are ignored. */
export function compareWithType(checker: ts.TypeChecker, value: unknown, type: ts.Type, place = 'data'): Finding[] {
  // Answers that the app doesn't read have the type null.
  if (type.flags & (Any | Unknown | Null))
    return [[place]]
  const innerType = checker.getNonNullableType(type)
  if (value === undefined)
    return [innerType === type ? [place, 'missing or null'] : [place]]
  const mismatch = (found: string): Finding[] => [[place, `${found} instead of ${checker.typeToString(innerType, undefined, ts.TypeFormatFlags.InTypeAlias)}`]]

  if (typeof value !== 'object') {
    if (OTHER_ZONE.test(String(value)))
      return [[place, 'a time with another zone than China\'s']]
    const alike = partsOf(innerType).filter(({ flags }) => flags & kinds[typeof value]!)
    if (alike.some(part => !part.isLiteral() || part.value === value))
      return [[place]]
    return mismatch(alike.length ? JSON.stringify(value) : typeof value)
  }

  const isList = Array.isArray(value)
  const choices = innerType.isUnion() ? innerType.types : [innerType]
  const readings = choices.filter(choice => isObject(choice) && checker.isArrayLikeType(choice) === isList).map((choice) => {
    const fields = new Map(isList ? [] : checker.getPropertiesOfType(choice).map(field => [field.name, checker.getTypeOfSymbol(field)]))
    const others = checker.getIndexTypeOfType(choice, isList ? ts.IndexKind.Number : ts.IndexKind.String)
    const unnamed = others ? Object.entries(value!).filter(([name]) => !fields.has(name)) : []
    return [
      ...Array.from(fields, ([name, type]) => compareWithType(checker, (value as any)[name], type, `${place}.${name}`)),
      ...unnamed.map(([, part]) => compareWithType(checker, part, others!, `${place}[]`)),
    ].flat()
  })
  // If the type is a union, the type that fits best counts.
  const [best] = readings.sort((a, b) => faultsIn(a) - faultsIn(b))
  return best ? [[place], ...best] : mismatch(isList ? 'list' : 'object')
}
