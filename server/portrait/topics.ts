/** Topics, and the words by which a customer's sentence belongs to them. They replace the model that classifies sentences. */
const topics: [name: string, about: RegExp][] = [
  ['教育配套', /学|幼儿园|孩子/],
  ['居住舒适', /安静|怕吵|采光|阳台|朝南|通风|层高/],
  ['户型布局', /厨房|书房|主卧|卫生间|一梯|得房率/],
  ['出行停车', /停车|车位|地铁|通勤/],
  ['适老便利', /老人|电梯|医院/],
  ['价格付款', /价|首付|贷款|折扣/],
]
const OTHERS = '其他'

export function topicsIn(said: { name: string, count: number }[]): { name: string, count: number }[] {
  const counts = new Map<string, number>()
  for (const { name, count } of said) {
    const topic = topics.find(([, about]) => about.test(name))?.[0] ?? OTHERS
    counts.set(topic, (counts.get(topic) ?? 0) + count)
  }
  return [...counts].map(([name, count]) => ({ name, count })).sort((a, b) => b.count - a.count)
}
