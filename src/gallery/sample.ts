const names = ['沈嘉禾', '顾文博', '苏念', '梁思远', '许知夏', '韩立新', '方志远', '罗小曼', '唐亦舟', '欧阳若兰']
const remarks = ['想看江景三房，孩子明年上小学。', '第一次来，先了解周边配套。', '预算六百万以内，希望首付低一些，月供压力不要太大；对楼层和朝向有要求，西晒的不考虑，最好离地铁近。']

/** A customer for row `at` of a list, always the same one. */
export function sampleCustomer(at: number) {
  return {
    id: String(at + 1),
    name: names[at % names.length]!,
    phone: `13${at % 10}****${String(1000 + at * 37 % 9000)}`,
    face: { gender: at % 3 },
    remark: remarks[at * 7 % 3]!,
  }
}
