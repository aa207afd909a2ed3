import type { Update } from '@/api/upgrade'
import process from 'node:process'
import { getUpdate } from '@/api/upgrade'
import { answerAnyone } from '../../core/http'

/** `SONVERA_RELEASE=1.1.0 npm start` publishes a version. */
function published(): Update | undefined {
  const version = process.env.SONVERA_RELEASE
  return version ? { version, title: '发现新版本', notes: '1. 底部菜单可以拖动排序\n2. 修复已知问题', url: 'https://app.sonvera.example/download', is_silently: false } : undefined
}

answerAnyone(getUpdate, ({ version }) => {
  const update = published()
  return update && update.version.localeCompare(version, 'en', { numeric: true }) > 0 ? update : null
})
