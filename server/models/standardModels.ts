/** The categories of models, by what they look for in recordings. */
export const SALES = 1
export const NEEDS = 2
export const RISKS = 3
export const LABELS = 4

/** A model's newest version comes first; older ones lacked some dimensions. */
export interface ModelVersion { version: string, versionValue: string, lacks?: string[] }

/** A talk point, and the words by which models recognise it. A sentence with one of the `notWords` doesn't count. */
type PointDraft = [id: string, name: string, words: string[], more?: { notWords?: string[], algorithm?: string }]
/** `sells`: the points are arguments for the project; greetings, for example, are not. */
interface DimensionDraft { id: string, name: string, sells?: true, points: PointDraft[] }
export interface ModelDraft {
  id: string
  modelName: string
  modelCategory: number
  versions: ModelVersion[]
  dimensions: DimensionDraft[]
}

/** The models with which each company starts. All ids of models, dimensions and talk points are defined here. */
export const standardModels: ModelDraft[] = [
  {
    id: '801',
    modelName: '案场标准接待V3',
    modelCategory: SALES,
    versions: [{ version: 'V3', versionValue: '3' }, { version: 'V2', versionValue: '2', lacks: ['8105'] }],
    dimensions: [
      { id: '8101', name: '开场破冰', points: [
        ['921', '欢迎致辞', ['欢迎来到']],
        ['922', '了解到访次数', ['第一次来']],
      ] },
      { id: '8102', name: '区域配套', sells: true, points: [
        ['901', '教育配套', ['实验小学', '学区', '云栖中学'], { notWords: ['不确定'] }],
        ['902', '交通配套', ['地铁', '六号线', '江湾站']],
        ['923', '步行生活圈', ['走路']],
        ['961', '学区划片', ['划进学区']],
        ['962', '市区通勤', ['市中心']],
      ] },
      { id: '8103', name: '户型讲解', sells: true, points: [
        ['903', '户型讲解', ['三房', '四房', '客厅', '阳台'], { algorithm: 'FTR' }],
        ['924', '车位与人车分流', ['车位', '人车分流']],
        ['963', '南向阳台', ['七米的阳台']],
        ['964', '楼层视野', ['视野最好']],
      ] },
      { id: '8104', name: '价格与付款', points: [
        ['925', '价格体系', ['均价', '总价']],
        ['926', '付款方案', ['首付', '月供']],
      ] },
      { id: '8105', name: '促成邀约', points: [
        ['927', '邀约样板间', ['去样板间']],
        ['928', '登记意向', ['登记意向']],
        ['929', '预约复访', ['周末再来', '保留三天']],
      ] },
    ],
  },
  {
    id: '802',
    modelName: '客户需求挖掘',
    modelCategory: NEEDS,
    versions: [{ version: 'V1', versionValue: '1' }],
    dimensions: [
      { id: '8201', name: '购房动机', points: [
        ['904', '购房目的', ['自己住', '给父母'], { algorithm: 'FTR' }],
        ['931', '子女教育', ['学校一定是最关心']],
      ] },
      { id: '8202', name: '支付能力', points: [
        ['932', '付款能力', ['首付两成']],
        ['971', '月供压力', ['月供一万']],
      ] },
      { id: '8203', name: '决策进度', points: [
        ['972', '竞品对比', ['那边我也熟']],
        ['973', '中意楼层', ['十二楼']],
        ['974', '家庭决策人', ['两位买房']],
      ] },
    ],
  },
  {
    id: '803',
    modelName: '接待风控红线',
    modelCategory: RISKS,
    versions: [{ version: 'V1', versionValue: '1' }],
    dimensions: [
      { id: '8301', name: '不实承诺', points: [
        ['905', '夸大承诺', ['肯定会涨', '至少涨'], { notWords: ['谁也保证不了'] }],
        ['975', '承诺学区', ['保证能上']],
      ] },
      { id: '8302', name: '不当言辞', points: [
        ['906', '贬低竞品', ['离地铁远', '质量差']],
        ['976', '私下返佣', ['私下返']],
      ] },
    ],
  },
  {
    id: '804',
    modelName: '客户画像标签',
    modelCategory: LABELS,
    versions: [{ version: 'V1', versionValue: '1' }],
    dimensions: [
      { id: '8401', name: '关注重点', points: [
        ['941', '学区', ['学区', '初中']],
        ['942', '地铁', ['地铁']],
        ['943', '停车位', ['停车位']],
      ] },
      { id: '8402', name: '购房目的', points: [
        ['944', '自住', ['自己住']],
        ['945', '换大房', ['换个大一点']],
      ] },
      { id: '8403', name: '抗性', points: [['946', '超出预算', ['超预算']]] },
    ],
  },
  {
    id: '805',
    modelName: '样板间讲解V1',
    modelCategory: SALES,
    versions: [{ version: 'V1', versionValue: '1' }],
    dimensions: [
      { id: '8501', name: '空间感受', sells: true, points: [
        ['951', '客厅开间', ['开间']],
        ['952', '阳台采光', ['有太阳']],
      ] },
      { id: '8502', name: '收纳与精装', sells: true, points: [
        ['953', '厨房收纳', ['冰箱位']],
        ['954', '精装标准', ['品牌', '留了一米']],
      ] },
    ],
  },
]
