import type { BadgeConfig } from '@/pl-base/badge'

export interface Field {
  name: string
  label: string
  kind?: 'switch' | 'text' | 'number' | 'secret'
  /** For a field without `kind`: the values that the user can choose, by their labels. */
  choices?: Record<string, unknown>
  readonly?: boolean
  when?: (config: BadgeConfig, version: string) => boolean
}

const isOpus = ({ rec }: BadgeConfig) => rec.codec === 'opus'

/** The settings of a badge that the user can see, and mostly change. Some labels contain look-alikes of the usual Chinese characters, so a search may not find them. */
export const groups: { name: keyof BadgeConfig, title: string, fields: Field[] }[] = [
  {
    name: 'sys',
    title: '系统配置sys',
    fields: [
      { name: 'udisk', label: '是否打开U盘模式：', kind: 'switch' },
      { name: 'usblock', label: 'U盘模式是否只读：', kind: 'switch', readonly: true },
      { name: 'led', label: '是否打开灯光：', kind: 'switch' },
      { name: 'eco', label: '低电量设置' },
    ],
  },
  {
    name: 'rec',
    title: '录音配置rec',
    fields: [
      { name: 'codec', label: '录⾳⽂件保存格式：', choices: { pcm: 'pcm', wav: 'wav', opus: 'opus' } },
      { name: 'seglen', label: '录⾳⽂件分段时⻓(分)：', kind: 'number' },
      { name: 'recmode', label: '录⾳⾳轨：', choices: { '只有佩戴者录⾳': 1, '只有全量录⾳': 2, '佩戴者+全量录⾳': 3 } },
      { name: 'compress', label: '录⾳压缩⽐(opus有效)：', choices: { 4: 4, 8: 8 }, when: isOpus },
      { name: 'recidx', label: '是否建立分片索引：', kind: 'switch' },
      { name: 'rectrl', label: '录音模式：', choices: { 开机录音: 0, 开机不录音: 1, 取电录音: 4 }, when: isOpus },
    ],
  },
  {
    name: 'wifi',
    title: 'Wi-Fi配置wifi',
    fields: [
      { name: 'on', label: '是否打开Wi-Fi：', choices: { 打开: true, 关闭: false }, when: (_, version) => version === '1.0.170' },
      { name: 'on', label: '是否打开Wi-Fi：', kind: 'switch' },
      { name: 'interval', label: '⽇志⽂件上传间隔设置：', choices: { '5分钟': 5, '10分钟': 10, '15分钟': 15 } },
      { name: 'tranmode', label: '上传方式：', choices: { FTP上传: 1, http服务器上传: 2, 太湖上传: 3 }, readonly: true },
      { name: 'ssid', label: 'wifi名称：', kind: 'text' },
      { name: 'key', label: 'wifi密码：', kind: 'secret' },
      { name: 'ntp', label: '是否⾃动同步⽹络时间：', kind: 'switch' },
    ],
  },
]
