import { tenantCopyId } from '../models/modelOutline'

/** Routes through the sales office. Each area has the dimensions of the sales talk that belong there. */
const scenes = [
  {
    id: '7101',
    sceneName: '首访标准动线',
    areas: [
      { areaId: '7201', areaName: '迎宾区', dimensionIds: ['8101'] },
      { areaId: '7202', areaName: '沙盘区', dimensionIds: ['8102', '8103'] },
      { areaId: '7203', areaName: '洽谈区', dimensionIds: ['8104', '8105'] },
    ],
  },
  {
    id: '7102',
    sceneName: '复访动线',
    areas: [
      { areaId: '7204', areaName: '样板间', dimensionIds: ['8103'] },
      { areaId: '7203', areaName: '洽谈区', dimensionIds: ['8104', '8105'] },
    ],
  },
]

export function scenesOf(tenantId: string) {
  return scenes.map(({ areas, ...scene }) => ({
    ...scene,
    areas: areas.map(({ dimensionIds, ...area }) => ({ ...area, dimensionIds: dimensionIds.map(id => tenantCopyId(tenantId, id)) })),
  }))
}
