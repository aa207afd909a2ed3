import type { BadgeModel } from '@/api/device'

type Row = [deviceNo: string, userId: string, estateId: string, BadgeModel['provider'], BadgeModel['recordUploadPattern'], onlineStatus: number, electricity: number, initStatus: number]

const rows: Row[] = [
  ['F1260300082', '101', '501', 'ftr', 'SIMULTANEITY', 1, 82, 1],
  ['M2260300117', '101', '502', 'minglue', 'SIMULTANEITY', 0, 64, 1],
  ['D3260300009', '101', '504', 'dudu', 'SIMULTANEITY', 1, 71, 1],
  ['M2260300121', '102', '501', 'minglue', 'SIMULTANEITY', 0, 93, 0],
  ['D3260300014', '103', '501', 'dudu', 'SIMULTANEITY', 0, 35, 1],
  ['F1260300085', '105', '501', 'ftr', 'SIMULTANEITY', 0, 17, 1],
  ['F1260300091', '106', '501', 'ftr', 'NOTHING', 1, 58, 1],
  ['R4260300003', '107', '501', 'rcrai', 'NOTHING', 1, 46, 1],
  ['M2260300130', '111', '504', 'minglue', 'SIMULTANEITY', 0, 88, 1],
]

/** The badges of the local environment. The back end lists them, and the simulated Bluetooth finds them by the same numbers. */
export const demoBadges = rows.map(([deviceNo, userId, estateId, provider, recordUploadPattern, onlineStatus, electricity, initStatus]) =>
  ({ deviceNo, userId, estateId, provider, recordUploadPattern, onlineStatus, electricity, initStatus }))

/** Networks at the sales sites; the last one is a phone's. */
export const demoNetworks = [
  { name: 'Sales-Hall-5G', password: 'welcome2026', rssi: -41 },
  { name: 'Sales-Hall', password: 'welcome2026', rssi: -48 },
  { name: 'Showroom-2F', password: 'showroom88', rssi: -67 },
  { name: 'Wanqing-Phone', password: 'wanqing0516', rssi: -55 },
]
